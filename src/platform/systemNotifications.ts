import { BehaviorSubject, filter, fromEvent, map, NEVER } from 'rxjs';

/** `unsupported`: this browser shows none. */
type NotificationAnswer = NotificationPermission | 'unsupported';

const hasWorker = 'serviceWorker' in navigator;
const present = (): NotificationAnswer => ('Notification' in globalThis && hasWorker ? Notification.permission : 'unsupported');
const textOf = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);

const answer = new BehaviorSubject<NotificationAnswer>(present());

/** Notifications that the phone itself shows, for when nobody looks at the app. */
export const systemNotifications = {
  /** What the client has said to them. */
  answer,

  /** Pressed while a page of the app was open. */
  opened: !hasWorker
    ? NEVER
    : fromEvent<MessageEvent>(navigator.serviceWorker, 'message').pipe(
        filter(({ data }) => data?.type === 'message-opened'),
        map(({ data }) => ({ id: textOf(data.id), link: textOf(data.link) })),
      ),

  /** Only at a press of something that says what they are for: browsers ask once. */
  async ask(): Promise<void> {
    if (answer.value === 'default') await Notification.requestPermission().catch(() => undefined);
    answer.next(present());
  },

  /** False when the phone shows none; then the app has to say it itself. */
  async show(payload: unknown): Promise<boolean> {
    if (present() !== 'granted') return false;
    const worker = (await navigator.serviceWorker.getRegistration())?.active;
    worker?.postMessage({ type: 'notify', payload });
    return worker !== undefined && worker !== null;
  },

  /** Takes away what still stands on the phone. */
  async clear(): Promise<void> {
    const registration = hasWorker ? await navigator.serviceWorker.getRegistration() : undefined;
    for (const notification of (await registration?.getNotifications()) ?? []) notification.close();
  },
};
