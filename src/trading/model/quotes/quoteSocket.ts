/** Messages of a socket in the worker: a text from the server, or a change of the connection. The first text is empty. */
export type SocketMessage =
  string | { readonly isOpen: true } | ({ readonly isOpen: false } & Required<Pick<CloseEventInit, 'code' | 'reason' | 'wasClean'>>);

let worker: Worker | undefined;
/** Without workers, the page opens the socket itself. */
let isRefused = false;

function startWorker(): Worker {
  const started = new Worker(new URL('./quoteSocketWorker.ts', import.meta.url), { type: 'module' });
  started.addEventListener('error', () => {
    isRefused = true;
    worker = undefined;
    started.terminate();
  });
  return started;
}

/** A WebSocket that lives in a worker. The flood of quotes is parsed there, and the page gets only the latest ones. */
class QuoteSocket {
  static readonly OPEN = 1;

  onopen: ((event: Event) => void) | null = null;
  onmessage: ((event: MessageEvent<string>) => void) | null = null;
  onerror: ((event: Event) => void) | null = null;
  onclose: ((event: CloseEvent) => void) | null = null;
  readyState: WebSocket['readyState'] = 0;
  readonly #port: MessagePort;
  readonly #worker: Worker;
  #hasAnswered = false;

  constructor(address: string) {
    const { port1, port2 } = new MessageChannel();
    this.#port = port1;
    port1.onmessage = ({ data }: MessageEvent<SocketMessage>) => this.#receive(data);
    worker ??= startWorker();
    this.#worker = worker;
    worker.addEventListener('error', this.#fail);
    worker.postMessage(address, [port2]);
  }

  send(text: string): void {
    this.#port.postMessage(text);
  }

  close(): void {
    this.readyState = 2;
    this.#port.postMessage(undefined);
    // After a phone's sleep, the worker may never answer again.
    if (!this.#hasAnswered) this.#worker.dispatchEvent(new Event('error'));
  }

  #receive(message: SocketMessage): void {
    this.#hasAnswered = true;
    if (message === '') return;
    if (typeof message === 'string') {
      this.onmessage?.(new MessageEvent('message', { data: message }));
    } else if (message.isOpen) {
      this.readyState = QuoteSocket.OPEN;
      this.onopen?.(new Event('open'));
    } else {
      this.readyState = 3;
      this.#worker.removeEventListener('error', this.#fail);
      this.onclose?.(new CloseEvent('close', message));
    }
  }

  #fail = (): void => this.#receive({ isOpen: false, code: 1006, reason: 'The worker ended', wasClean: false });
}

/** Returns the WebSocket class for trading servers. The worker starts at once, while the address is still being requested. */
export function quoteSocket(): typeof QuoteSocket | typeof WebSocket {
  if (!isRefused) {
    try {
      worker ??= startWorker();
    } catch {
      isRefused = true;
    }
  }
  return isRefused ? WebSocket : QuoteSocket;
}
