import { filter, fromEvent, Subject, Subscription } from 'rxjs';
import { isVisible$ } from '../../core/async/wakeUps';
import { jsonDecode } from '../../core/wire/json';

export interface Delivery {
  readonly payload: unknown;
  /** Received by this tab's own connection. */
  readonly isOwn: boolean;
}

interface Parts {
  readonly channel: Pick<BroadcastChannel, 'postMessage' | 'onmessage'>;
  readonly connect: (url: string) => Pick<EventSource, 'close' | 'readyState' | 'onmessage' | 'onopen' | 'onerror'>;
}

const closed = 2;
/** Random delay in milliseconds, so that the remaining tabs do not connect at the same time. */
const maxJitter = 1000;

const browser = (): Parts => ({ channel: new BroadcastChannel('qrv-push'), connect: (url) => new EventSource(url) });

/**
 * Receives messages while the app is open. Browsers allow few connections per address, so only one tab connects, the leader,
 * and forwards messages to the others. The leader is the tab that was visible last.
 */
export class PushStream {
  readonly deliveries = new Subject<Delivery>();
  /** The connection was interrupted: messages may be missing. */
  readonly gaps = new Subject<void>();
  /** The push service no longer knows the token. */
  readonly refusals = new Subject<void>();

  readonly #parts: Parts;
  readonly #subscriptions = new Subscription();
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
    this.#subscriptions.add(isVisible$.pipe(filter(Boolean)).subscribe(() => this.#take()));
    this.#subscriptions.add(fromEvent(window, 'pagehide').subscribe(() => this.#leave()));
  }

  listen(url: string | undefined): void {
    if (url === this.#url && this.#source) return;
    this.#disconnect();
    this.#url = url;
    if (url === undefined || !document.hidden) {
      this.#take();
      return;
    }
    // If there is a leader, it keeps the connection: a hidden tab does not take over.
    this.#parts.channel.postMessage('wanted');
    this.#follow(maxJitter);
  }

  dispose(): void {
    this.#subscriptions.unsubscribe();
    this.#disconnect();
  }

  #take(): void {
    if (this.#source || this.#url === undefined) return;
    // The random part decides if two tabs take over in the same millisecond.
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
      const payload = jsonDecode(data);
      this.#parts.channel.postMessage(payload);
      this.deliveries.next({ payload, isOwn: true });
    };
    source.onerror = () => {
      // In all other states the browser reconnects by itself.
      if (source.readyState !== closed || source !== this.#source) return;
      this.#source = undefined;
      this.refusals.next();
    };
  }

  #keep(): void {
    if (this.#source) this.#parts.channel.postMessage('kept');
  }

  /**
   * The tab with the latest timestamp becomes the leader. If both claim it (clock set back), the current leader reasserts
   * itself.
   */
  #giveWay(takenAt: number): void {
    if (!this.#source || takenAt > this.#takenAt) this.#disconnect();
    else this.#parts.channel.postMessage(this.#takenAt);
  }

  #leave(): void {
    if (!this.#source) return;
    this.#disconnect();
    this.#parts.channel.postMessage('left');
  }

  /** Delayed randomly, so that the tabs do not replace each other in turn. */
  #follow(wait = 0): void {
    clearTimeout(this.#turn);
    this.#turn = setTimeout(
      () => {
        this.#take();
        this.gaps.next();
      },
      wait + Math.random() * maxJitter,
    );
  }

  #disconnect(): void {
    clearTimeout(this.#turn);
    this.#source?.close();
    this.#source = undefined;
  }
}
