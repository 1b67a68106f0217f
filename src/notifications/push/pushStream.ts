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
  #takenAt = 0;
  #turn: ReturnType<typeof setTimeout> | undefined;

  constructor(parts: Parts = browser()) {
    this.#parts = parts;
    parts.channel.onmessage = ({ data }) => {
      if (typeof data === 'number') this.#giveWay(data);
      else if (data === 'wanted') this.#keep();
      else if (data === 'kept') clearTimeout(this.#turn);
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
    this.#parts.channel.postMessage('wanted');
    this.#follow(spread);
  }

  dispose(): void {
    this.#sources.unsubscribe();
    this.#disconnect();
  }

  #take(): void {
    if (this.#source || this.#url === undefined) return;
    // Two may take it in the same moment, and only one of them gives way.
    this.#takenAt = Date.now() + Math.random();
    this.#parts.channel.postMessage(this.#takenAt);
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
    if (this.#source) this.#parts.channel.postMessage('kept');
  }

  /** To the tab that has taken it later. That is told who keeps it where both think so, as after a clock was put back. */
  #giveWay(takenAt: number): void {
    if (!this.#source || takenAt > this.#takenAt) this.#disconnect();
    else this.#parts.channel.postMessage(this.#takenAt);
  }

  #leave(): void {
    if (!this.#source) return;
    this.#disconnect();
    this.#parts.channel.postMessage('left');
  }

  /** Not all at once, as each would end the connection of the one before. */
  #follow(wait = 0): void {
    clearTimeout(this.#turn);
    this.#turn = setTimeout(
      () => {
        this.#take();
        this.gaps.next();
      },
      wait + Math.random() * spread,
    );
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
