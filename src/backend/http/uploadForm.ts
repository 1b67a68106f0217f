/** Milliseconds without any byte sent after which the connection counts as broken. */
const stallLimit = 30_000;
/** Milliseconds to wait for the response once everything has been sent. */
const responseLimit = 10_000;

interface Upload {
  readonly url: string;
  readonly method: string;
  readonly headers: Headers;
  readonly body: FormData;
  /** Each of them aborts the upload. */
  readonly signals: readonly (AbortSignal | undefined)[];
  /** Called with the share of the body that has been sent, from 0 to 1. */
  readonly onProgress: (sent: number) => void;
}

/** Sends a form with files. Used instead of `fetch`, which does not report the progress of a request. */
export function uploadForm({ url, method, headers, body, signals, onProgress }: Upload): Promise<Response> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const limit = (milliseconds: number): void => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), milliseconds);
    };
    const fail = (): void => reject(new TypeError('The upload failed'));
    const abort = (): void => request.abort();
    request.open(method, url);
    headers.forEach((value, name) => {
      request.setRequestHeader(name, value);
    });
    request.upload.onprogress = ({ loaded, total }) => {
      limit(stallLimit);
      onProgress(total > 0 ? loaded / total : 0);
    };
    request.upload.onload = () => {
      limit(responseLimit);
      onProgress(1);
    };
    request.onload = () => {
      const received = new Headers();
      for (const [, name = '', value = ''] of request.getAllResponseHeaders().matchAll(/^(.+?): (.*)$/gm))
        received.append(name, value.trim());
      resolve(new Response(request.responseText || null, { status: request.status, headers: received }));
    };
    request.onerror = fail;
    request.onabort = fail;
    request.onloadend = () => {
      clearTimeout(timer);
      for (const signal of signals) signal?.removeEventListener('abort', abort);
    };
    for (const signal of signals) signal?.addEventListener('abort', abort);
    limit(stallLimit);
    request.send(body);
    if (signals.some((signal) => signal?.aborted)) abort();
  });
}
