import { BehaviorSubject, concat, filter, fromEvent, map, NEVER } from 'rxjs';
import { isVisible$ } from '../core/async/wakeUps';
import { pressedNotifications } from '../core/pressedNotifications';

/** `unsupported`: the browser has no notifications. */
type NotificationAnswer = NotificationPermission | 'unsupported';

const hasWorker = 'serviceWorker' in navigator;
const present = (): NotificationAnswer => ('Notification' in globalThis && hasWorker ? Notification.permission : 'unsupported');
const textOf = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);

const answer = new BehaviorSubject<NotificationAnswer>(present());
// The user may have changed it in the phone's settings.
if (hasWorker) isVisible$.subscribe(() => answer.next(present()));

const workerMessages = (type: string) =>
  hasWorker ? fromEvent<MessageEvent>(navigator.serviceWorker, 'message').pipe(filter(({ data }) => data?.type === type)) : NEVER;

/** Notifications of the operating system, shown while the app is in the background. */
export const systemNotifications = {
  /** Permission given by the user. */
  answer,

  /** Pressed while a page of the app was open or starting. */
  opened: concat(pressedNotifications, workerMessages('message-opened').pipe(map(({ data }) => data))).pipe(
    map(({ id, link }) => ({ id: textOf(id), link: textOf(link) })),
  ),

  /** Push messages of the browser that have come while this page was visible. */
  pushed: workerMessages('push').pipe(map(({ data }): unknown => data.payload)),

  /** Call it only on a press that explains the purpose: browsers ask just once. */
  async ask(): Promise<void> {
    if (answer.value === 'default') await Notification.requestPermission().catch(() => undefined);
    answer.next(present());
  },

  /** False if no notification can be shown; then the app shows the message itself. */
  async show(payload: unknown): Promise<boolean> {
    if (present() !== 'granted') return false;
    const worker = (await navigator.serviceWorker.getRegistration())?.active;
    worker?.postMessage({ type: 'notify', payload });
    return worker !== undefined && worker !== null;
  },

  /** Removes notifications that are still displayed: those with these ids, or all. */
  async clear(ids?: ReadonlySet<string>): Promise<void> {
    const registration = hasWorker ? await navigator.serviceWorker.getRegistration() : undefined;
    // Missing in browsers that show notifications only for installed apps.
    for (const notification of (await registration?.getNotifications?.()) ?? []) {
      if (!ids || ids.has(notification.tag)) notification.close();
    }
  },
};
