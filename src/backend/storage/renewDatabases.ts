let frame: HTMLIFrameElement | undefined;

/**
 * If a phone ends the process of the databases, WebKit opens none in this document any more ("Refresh the page to try again"), but does so
 * in a new one, such as that of an empty frame.
 */
export function renewDatabases(): void {
  if (!globalThis.document?.body) return;
  frame?.remove();
  frame = document.createElement('iframe');
  frame.hidden = true;
  document.body.append(frame);
  const source = frame.contentWindow as (Window & typeof globalThis) | null;
  if (!source?.indexedDB) return;
  // Its objects have to count as those of this document, for `instanceof`.
  for (const name of ['IDBDatabase', 'IDBObjectStore', 'IDBTransaction', 'IDBRequest', 'CryptoKey', 'Date', 'Error'] as const) {
    Object.setPrototypeOf(source[name].prototype, window[name].prototype);
  }
  Object.defineProperty(window, 'indexedDB', { value: source.indexedDB, configurable: true });
}
