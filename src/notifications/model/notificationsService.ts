import { BehaviorSubject } from 'rxjs';
import { HttpsException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';
import { type Notification, type NotificationPage, readNotificationPage, readUnread } from './notification';
import { GetNotificationStatsException, GetNotificationsListException, MarkNotificationAsReadException } from './notificationFailures';

export interface NotificationList {
  /** Newest first, without a gap. */
  readonly items: readonly Notification[];
  readonly hasMore: boolean;
}

const tag = 'NotificationsService';
const pageSize = 20;
const tryAgain = 'Unexpected error, please try again';

const noList: readonly Refusal[] = [{ failure: as(GetNotificationsListException, 'get_notifications_error', tryAgain) }];
const noCount: readonly Refusal[] = [{ failure: as(GetNotificationStatsException, 'get_notifications_stats_error', tryAgain) }];
const notMarked: readonly Refusal[] = [{ failure: as(MarkNotificationAsReadException, 'mark_notification_as_read_error', tryAgain) }];

/**
 * The client's notifications as far as they were looked at, and how many are unread. Everything that loads or marks them
 * goes through one queue, so that no answer is older than what is shown.
 */
export class NotificationsService {
  /** None until the first page is there. */
  readonly list = new BehaviorSubject<NotificationList | undefined>(undefined);
  readonly unread = new BehaviorSubject(0);

  readonly #client: Pick<HttpClient, 'send'>;
  readonly #log: Logger;
  #total = 0;
  /** Read here, and the broker does not know it yet. */
  readonly #unsent = new Set<string>();
  readonly #queue = new Sequencer();

  constructor(client: Pick<HttpClient, 'send'>, log: Logger) {
    this.#client = client;
    this.#log = log;
  }

  /** Brings the newest entries and the count up to date; what was loaded below them stays. */
  refresh(): Promise<void> {
    return this.#queue.run(async () => {
      await this.#sendMarks();
      await Promise.all([this.#loadNewest(), this.#count()]);
    });
  }

  loadMore(): Promise<void> {
    return this.#queue.run(async () => {
      const { items, hasMore } = this.list.value ?? { items: [], hasMore: true };
      if (!hasMore) return;
      const total = this.#total;
      const known = new Set(items.map(({ id }) => id));
      const isNew = ({ id }: Notification): boolean => !known.has(id);
      let pageNumber = Math.floor(items.length / pageSize) + 1;
      let page = await this.#page(pageNumber);
      // One that cannot be read takes a place all the same.
      while (page.total === total && !page.items.some(isNew) && pageNumber * pageSize < total) page = await this.#page(++pageNumber);
      if (page.total === total && page.items.some(isNew)) {
        this.#publish([...items, ...page.items], page.total);
        return;
      }
      // Entries have come or gone meanwhile: the page does not follow on what is there.
      await this.#loadNewest();
      const present = this.list.value?.items ?? [];
      // The broker counts more than it gives: asked again and again, it would give no more.
      if (page.total === total && !present.some(isNew)) this.#publish(present, present.length);
    });
  }

  /** Something may have come: the number on the bell, and the list where it is looked at. A failure changes nothing. */
  readonly catchUp = async (): Promise<void> => {
    try {
      if (this.list.observed) await this.refresh();
      else await this.#queue.run(() => this.#sendMarks().then(this.#count));
    } catch (error) {
      this.#log.exception('The notifications stay as they were', error, tag);
    }
  };

  /** At once here, and as soon as the broker can be reached on every other device. */
  readonly markRead = (id: string): void => {
    const known = this.list.value?.items.find((item) => item.id === id);
    if (known?.isRead || this.#unsent.has(id)) return;
    this.#unsent.add(id);
    this.unread.next(Math.max(0, this.unread.value - 1));
    if (known && this.list.value) this.#publish(this.list.value.items, this.#total);
    void this.#queue.run(async () => {
      await this.#sendMarks();
      // Read on another device before, it was not among those counted.
      if (!known) await this.#count();
    });
  };

  dispose(): void {
    this.list.complete();
    this.unread.complete();
  }

  async #loadNewest(): Promise<void> {
    const page = await this.#page(1);
    const newest = new Set(page.items.map(({ id }) => id));
    const known = this.list.value?.items ?? [];
    // Where nothing meets, there would be a gap between them.
    const isJoined = known.some(({ id }) => newest.has(id));
    this.#publish(isJoined ? [...page.items, ...known] : page.items, page.total);
  }

  #page(pageNumber: number): Promise<NotificationPage> {
    const query = { pageSize, pageNumber };
    return this.#client.send(
      { area: 'notifications', path: 'notifications/', query, bearer: 'user', refresh: true, refusals: noList },
      readNotificationPage,
    );
  }

  /** A failure leaves the number as it is. */
  readonly #count = async (): Promise<void> => {
    try {
      const unread = await this.#client.send(
        { area: 'notifications', path: 'notifications/stats', bearer: 'user', refresh: true, refusals: noCount },
        readUnread,
      );
      this.unread.next(Math.max(0, unread - this.#unsent.size));
    } catch (error) {
      this.#log.exception('The unread ones are not counted', error, tag);
    }
  };

  /** What cannot be marked now is marked later, and holds up nothing else. */
  async #sendMarks(): Promise<void> {
    await Promise.all([...this.#unsent].map((id) => this.#sendMark(id)));
  }

  async #sendMark(id: string): Promise<void> {
    try {
      const path = `notifications/${encodeURIComponent(id)}`;
      await this.#client.send({ area: 'notifications', path, method: 'PATCH', bearer: 'user', refusals: notMarked }, () => undefined);
    } catch (error) {
      // One that the broker does not know is not worth a second try.
      if (!(error instanceof HttpsException && error.status === 404)) return this.#log.exception('It is marked later', error, tag);
    }
    this.#unsent.delete(id);
  }

  /** Each entry once, the first one counts; read ones stay read. */
  #publish(items: readonly Notification[], total: number): void {
    const unique = new Map<string, Notification>();
    for (const item of items) if (!unique.has(item.id)) unique.set(item.id, this.#unsent.has(item.id) ? { ...item, isRead: true } : item);
    this.#total = total;
    this.list.next({ items: [...unique.values()], hasMore: unique.size < total });
  }
}
