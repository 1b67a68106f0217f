import { filter, fromEvent, Subject, Subscription } from 'rxjs';
import { isSeen } from '../../backend/hub/wakeUps';

export interface Delivery {
  readonly payload: unknown;
  /** Came by this tab's own connection, not from another tab. */
  readonly isOwn: boolean;
}

interface Parts {
  readonly channel: Pick<BroadcastChannel, 'postMessage' | 'onmessage'>;
  readonly connect: (url: string) => Pick<EventSource, 'close' | 'readyState' | 'onmessage' | 'onopen' | 'onerror'>;
}

const closed = 2;
/** Milliseconds within which the tabs that are left take their turn. */
const spread = 1000;

const browser = (): Parts => ({ channel: new BroadcastChannel('qrv-push'), connect: (url) => new EventSource(url) });

/**
 * Messages while the app is open. Browsers allow few connections to one address, so only the tab seen last has one; it
 * tells the others what came.
 */
export class PushStream {
  readonly deliveries = new Subject<Delivery>();
  /** The connection was down for a while: something may have been missed. */
  readonly gaps = new Subject<void>();
  /** The push service does not know the token any more. */
  readonly refusals = new Subject<void>();

  readonly #parts: Parts;
  readonly #sources = new Subscription();
  #url: string | undefined;
  #source: ReturnType<Parts['connect']> | undefined;
  #turn: ReturnType<typeof setTimeout> | undefined;

  constructor(parts: Parts = browser()) {
    this.#parts = parts;
    parts.channel.onmessage = ({ data }) => {
      if (data === 'taken') this.#disconnect();
      else if (data === 'wanted') this.#keep();
      else if (data === 'left') this.#follow();
      else this.deliveries.next({ payload: data, isOwn: false });
    };
    this.#sources.add(isSeen.pipe(filter(Boolean)).subscribe(() => this.#take()));
    this.#sources.add(fromEvent(window, 'pagehide').subscribe(() => this.#leave()));
  }

  listen(url: string | undefined): void {
    if (url === this.#url && this.#source) return;
    this.#disconnect();
    this.#url = url;
    if (url === undefined || !document.hidden) {
      this.#take();
      return;
    }
    // Whoever has a connection keeps it: a tab that nobody looks at needs none beside it.
    this.#follow();
    this.#parts.channel.postMessage('wanted');
  }

  dispose(): void {
    this.#sources.unsubscribe();
    this.#disconnect();
  }

  #take(): void {
    if (this.#source || this.#url === undefined) return;
    this.#parts.channel.postMessage('taken');
    const source = this.#parts.connect(this.#url);
    this.#source = source;
    let isFirst = true;
    source.onopen = () => {
      if (!isFirst) this.gaps.next();
      isFirst = false;
    };
    source.onmessage = ({ data }) => {
      const payload = parse(data);
      this.#parts.channel.postMessage(payload);
      this.deliveries.next({ payload, isOwn: true });
    };
    source.onerror = () => {
      // Else the browser connects again by itself.
      if (source.readyState !== closed || source !== this.#source) return;
      this.#source = undefined;
      this.refusals.next();
    };
  }

  #keep(): void {
    if (this.#source) this.#parts.channel.postMessage('taken');
  }

  #leave(): void {
    if (!this.#source) return;
    this.#disconnect();
    this.#parts.channel.postMessage('left');
  }

  /** Not all at once, as each would end the connection of the one before. */
  #follow(): void {
    clearTimeout(this.#turn);
    this.#turn = setTimeout(() => {
      this.#take();
      this.gaps.next();
    }, Math.random() * spread);
  }

  #disconnect(): void {
    clearTimeout(this.#turn);
    this.#source?.close();
    this.#source = undefined;
  }
}

function parse(text: unknown): unknown {
  try {
    return JSON.parse(String(text));
  } catch {
    return undefined;
  }
}
