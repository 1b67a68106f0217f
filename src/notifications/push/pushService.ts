import {
  BehaviorSubject,
  combineLatest,
  delayWhen,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  merge,
  type Observable,
  Subject,
  Subscription,
  takeUntil,
  timer,
} from 'rxjs';
import { delay } from '../../core/async/delay';
import { exponential, retry } from '../../core/async/retry';
import { Sequencer } from '../../core/async/sequencer';
import { isVisible$ } from '../../core/async/wakeUps';
import type { Logger } from '../../core/log/logger';
import { maxJitter, type PushMessage, type PushMessages } from '../../platform/pushMessages';
import type { DeviceSettings } from '../../platform/settings/deviceSettings';
import type { SettingsSync } from '../../platform/settings/settingsSync';
import type { systemNotifications } from '../../platform/systemNotifications';
import type { AuthService } from '../../session/model/authService';
import { readPushMessage } from './pushMessage';
import type { Delivery, PushStream } from './pushStream';
import type { PushTransport } from './pushTransport';
import type { WebPush } from './webPush';

/** Functions that need the unlocked app. */
interface PushReceiver {
  /** Waits until the accounts are loaded. */
  readonly hasAccount: (accountNumber: string) => Promise<boolean>;
  readonly markRead: (id: string) => void;
  /** Masks the amounts in a text while amounts are hidden. */
  readonly hideAmounts: (text: string) => string;
  readonly messages: PushMessages;
  /** Whether the list is on screen. */
  readonly isListOpen$: BehaviorSubject<boolean>;
  /** Read entries of the list, as far as it is loaded. */
  readonly readIds: Observable<ReadonlySet<string>>;
}

interface Parts {
  readonly transport: PushTransport;
  readonly streamOf: (token: string) => string;
  readonly stream: Pick<PushStream, 'deliveries' | 'gaps' | 'refusals' | 'listen'>;
  readonly webPush: Pick<WebPush, 'open' | 'close'>;
  readonly phone: Pick<typeof systemNotifications, 'show' | 'clear' | 'pushed'>;
  readonly settings: Pick<DeviceSettings, 'isPushEnabled$' | 'serialNumber'> & Pick<SettingsSync, 'keepPushToken'>;
  readonly session: Pick<AuthService, 'isDeviceLinked$'>;
  readonly openLink: (link: string) => void;
  readonly log: Logger;
}

const tag = 'PushService';
const shortestDelay = 2_000;
const longestDelay = 60_000;

/** Two equal messages have different numbers. */
export interface ShownMessage extends PushMessage {
  readonly arrival: number;
}

/** Shows push messages, each only to the user it is meant for. */
export class PushService {
  /** The message on screen. */
  readonly card = new BehaviorSubject<ShownMessage | undefined>(undefined);

  readonly #parts: Parts;
  readonly #receiver = new BehaviorSubject<PushReceiver | undefined>(undefined);
  readonly #subscriptions = new Subscription();
  readonly #userLeft = new Subject<void>();
  /** Opened while the app was locked. */
  #opened: readonly string[] = [];
  #isWanted = false;
  #attempt = 0;
  #arrivals = 0;
  /** Ids of the messages that have come: most come twice, through the stream and as a push of the browser. */
  readonly #received = new Set<string | undefined>();
  readonly #calls = new Sequencer();
  #registeredAt = 0;
  #delay = shortestDelay;

  constructor(parts: Parts) {
    this.#parts = parts;
    const { stream, phone, settings, session } = parts;
    this.#subscriptions.add(
      combineLatest([session.isDeviceLinked$, settings.isPushEnabled$])
        .pipe(
          map(([isLinked, isEnabled]) => isLinked && isEnabled),
          distinctUntilChanged(),
        )
        .subscribe((isWanted) => {
          this.#isWanted = isWanted;
          void this.#register();
        }),
    );
    this.#subscriptions.add(stream.refusals.subscribe(() => void this.#register(this.#delayAfterRefusal())));
    this.#subscriptions.add(stream.deliveries.subscribe((delivery) => void this.#receive(delivery)));
    this.#subscriptions.add(phone.pushed.subscribe((payload) => void this.#receive({ payload, isOwn: false }, true)));
    this.#subscriptions.add(
      merge(stream.gaps.pipe(delayWhen(() => timer(Math.random() * maxJitter))), isVisible$.pipe(filter(Boolean))).subscribe(() =>
        this.#receiver.value?.messages.arrivals.next(undefined),
      ),
    );
  }

  /** Called when the app is unlocked. Returns a function to detach. */
  attach(receiver: PushReceiver): () => void {
    this.#receiver.next(receiver);
    for (const id of this.#opened) receiver.markRead(id);
    this.#opened = [];
    const subscriptions = receiver.isListOpen$.pipe(filter(Boolean)).subscribe(this.close);
    subscriptions.add(receiver.readIds.subscribe(this.#removeRead));
    return () => {
      subscriptions.unsubscribe();
      if (this.#receiver.value === receiver) this.#receiver.next(undefined);
    };
  }

  /** Called when a message is pressed, in the app or in the phone's list. */
  open({ id, link }: Pick<PushMessage, 'id' | 'link'>): void {
    this.close();
    if (id !== undefined) {
      if (this.#receiver.value) this.#receiver.value.markRead(id);
      else this.#opened = [...this.#opened, id];
      this.#removeRead(new Set([id]));
    }
    if (link !== undefined) this.#parts.openLink(link);
  }

  close = (): void => {
    this.card.next(undefined);
  };

  /** Clears everything that belongs to the user. */
  forget(): void {
    this.#opened = [];
    this.#clearPhone();
    this.#userLeft.next();
    if (!this.card.value?.isForEverybody) this.close();
  }

  dispose(): void {
    this.#attempt++;
    this.#subscriptions.unsubscribe();
  }

  /** Messages that were read in the list, possibly on another device. */
  readonly #removeRead = (ids: ReadonlySet<string>): void => {
    if (ids.has(this.card.value?.id ?? '')) this.close();
    if (ids.size > 0) this.#clearPhone(ids);
  };

  #clearPhone(ids?: ReadonlySet<string>): void {
    this.#parts.phone.clear(ids).catch((error: unknown) => this.#parts.log.exception('Notifications stay on the phone', error, tag));
  }

  /** Exponential backoff, as long as the push service refuses new tokens at once. */
  #delayAfterRefusal(): number {
    const isAtOnce = Date.now() - this.#registeredAt < longestDelay;
    this.#delay = isAtOnce ? Math.min(longestDelay, this.#delay * 2) : shortestDelay;
    return this.#delay;
  }

  /** Retries until the push service and the broker both know this device. A newer call cancels the older one. */
  async #register(firstDelay = 0): Promise<void> {
    const attempt = ++this.#attempt;
    const isCancelled = (): boolean => attempt !== this.#attempt;
    if (firstDelay > 0) await delay(firstDelay);
    await retry(() => this.#registerOnce(isCancelled), {
      delays: exponential(Math.max(shortestDelay, firstDelay * 2), longestDelay),
      until: isCancelled,
      onError: (error, failures) => failures === 0 && this.#parts.log.exception('This device is not registered yet', error, tag),
    }).catch(() => undefined);
  }

  async #registerOnce(isCancelled: () => boolean): Promise<void> {
    if (isCancelled()) return;
    const { transport, stream, streamOf, webPush, settings, log } = this.#parts;
    const serialNumber = await settings.serialNumber();
    // In sequence, so that an outdated call never arrives last.
    const token = await this.#calls.run(async () => {
      if (isCancelled()) return undefined;
      if (this.#isWanted) log.info('Try register for push.', `${transport.name}PushService`);
      else await webPush.close();
      return this.#isWanted ? transport.open(serialNumber) : transport.close(serialNumber);
    });
    if (isCancelled()) return;
    this.#registeredAt = Date.now();
    stream.listen(token && streamOf(token));
    if (token) await settings.keepPushToken(token, transport.name);
    if (this.#isWanted) webPush.open(serialNumber, isCancelled);
  }

  async #receive({ payload, isOwn }: Delivery, isPushed = false): Promise<void> {
    const { log, session, phone } = this.#parts;
    try {
      const message = readPushMessage(payload);
      // Without an id, nobody can tell whether the stream has brought it, too.
      if (message.id === undefined ? isPushed : this.#received.has(message.id)) return;
      this.#received.add(message.id);
      log.info(`A message has come${message.isForEverybody ? ' for everybody' : ''}`, tag);
      this.#receiver.value?.messages.arrivals.next(message);
      if (!message.isForEverybody && !session.isDeviceLinked$.value) return;
      if (document.hidden) {
        // Only one tab shows the system notification.
        if (!isOwn || !(await this.#isForUser(message, this.#receiver.value))) return;
        if (await phone.show(payload)) return this.#logShown(message);
      }
      if (!(await this.#isAwaited(message))) return;
      // The list shows it already.
      if (message.id !== undefined && this.#receiver.value?.isListOpen$.value) return;
      this.#logShown(message);
      const hide = message.isForEverybody ? undefined : this.#receiver.value?.hideAmounts;
      this.card.next({ ...message, body: hide?.(message.body) ?? message.body, arrival: ++this.#arrivals });
    } catch (error) {
      log.exception('A message cannot be shown', error, tag);
    }
  }

  /** Title and text are the user's. */
  #logShown({ isForEverybody }: PushMessage): void {
    this.#parts.log.info(`Show push - landing: ${isForEverybody}`, 'PushPresenter');
  }

  /** Waits until the recipient can see the message. False if they sign out first. */
  async #isAwaited(message: PushMessage): Promise<boolean> {
    if (message.isForEverybody) return firstValueFrom(isVisible$.pipe(filter(Boolean)));
    const ready = combineLatest([this.#receiver, isVisible$]).pipe(
      map(([receiver, isVisible]) => (isVisible ? receiver : undefined)),
      filter((receiver) => receiver !== undefined),
      takeUntil(this.#userLeft),
    );
    const receiver = await firstValueFrom(ready, { defaultValue: undefined });
    return receiver !== undefined && (await this.#isForUser(message, receiver)) && receiver === this.#receiver.value;
  }

  async #isForUser({ accountNumber }: PushMessage, receiver: PushReceiver | undefined): Promise<boolean> {
    if (accountNumber === undefined || !receiver || (await receiver.hasAccount(accountNumber))) return true;
    this.#parts.log.info('The message is about an account that this user does not have', tag);
    return false;
  }
}
