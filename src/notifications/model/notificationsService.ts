import { BehaviorSubject } from 'rxjs';
import { HttpsException } from '../../backend/http/failures';
import type { HttpClient } from '../../backend/http/httpClient';
import { as, type Refusal } from '../../backend/http/refusals';
import { Sequencer } from '../../core/async/sequencer';
import type { Logger } from '../../core/log/logger';
import { CustomState } from '../../core/state/customState';
import { loggedTask } from '../../core/state/loggedTask';
import type { Query } from '../../core/state/useQuery';
import { type Notification, type NotificationPage, readNotificationPage, readUnread } from './notification';
import { GetNotificationStatsException, GetNotificationsListException, MarkNotificationAsReadFailure } from './notificationFailures';

export interface NotificationList {
  /** Newest first, without gaps. */
  readonly items: readonly Notification[];
  readonly hasMore: boolean;
}

const tag = 'NotificationsService';
const storeTag = 'NotificationsStore';
const pageSize = 20;
const tryAgain = 'Unexpected error, please try again';

const noList: readonly Refusal[] = [{ failure: as(GetNotificationsListException, 'get_notifications_error', tryAgain) }];
const noCount: readonly Refusal[] = [{ failure: as(GetNotificationStatsException, 'get_notifications_stats_error', tryAgain) }];
const notMarked: readonly Refusal[] = [{ failure: as(MarkNotificationAsReadFailure, 'mark_notification_as_read_error', tryAgain) }];

/**
 * The user's notifications and the number of unread ones. All requests run in sequence, so that no response is older than
 * what is shown.
 */
export class NotificationsService implements Query<NotificationList> {
  readonly states = new BehaviorSubject(CustomState.initial<NotificationList>({ isLoading: true }));
  readonly unread = new BehaviorSubject(0);
  /** Whether the list is on screen. */
  readonly isListOpen$ = new BehaviorSubject(false);

  readonly #client: Pick<HttpClient, 'send'>;
  readonly #log: Logger;
  #total = 0;
  /** Read here, but not yet reported to the broker. */
  readonly #unsent = new Set<string>();
  readonly #queue = new Sequencer();

  constructor(client: Pick<HttpClient, 'send'>, log: Logger) {
    this.#client = client;
    this.#log = log;
  }

  readonly load = async (): Promise<void> => {
    if (!this.#list) this.states.next(this.states.value.copyWith({ isLoading: true }));
    try {
      await loggedTask({ log: this.#log, tag: 'NotificationsListViewModel', event: 'LoadNotificationsEvent' }, () => this.refresh());
    } catch (error) {
      if (!this.#list) this.states.next(this.states.value.copyWith({ isLoading: false, error }));
    }
  };

  /** Reloads the newest entries and the count; older entries stay. */
  refresh(): Promise<void> {
    return this.#queue.run(async () => {
      await this.#sendMarks();
      await Promise.all([this.#loadNewest(), this.#count()]);
    });
  }

  loadMore(): Promise<void> {
    return this.#queue.run(async () => {
      const { items, hasMore } = this.#list ?? { items: [], hasMore: true };
      if (!hasMore) return;
      const total = this.#total;
      const known = new Set(items.map(({ id }) => id));
      const isNew = ({ id }: Notification): boolean => !known.has(id);
      let pageNumber = Math.floor(items.length / pageSize) + 1;
      let page = await this.#page(pageNumber);
      // Unreadable entries still count for the paging.
      while (page.total === total && !page.items.some(isNew) && pageNumber * pageSize < total) page = await this.#page(++pageNumber);
      if (page.total === total && page.items.some(isNew)) {
        this.#logPage(pageNumber);
        this.#publish([...items, ...page.items], page.total);
        return;
      }
      // The list has changed, so the page does not continue it.
      await this.#loadNewest();
      const present = this.#list?.items ?? [];
      // The broker counts more entries than it sends: stops here, because further requests would return nothing.
      if (page.total === total && !present.some(isNew)) this.#publish(present, present.length);
    });
  }

  /** Refreshes the count, and the list if it is visible or otherwise needed. Never rejects. */
  readonly catchUp = async (needsList = false): Promise<void> => {
    try {
      if (needsList || this.isListOpen$.value) await this.refresh();
      else await this.#queue.run(() => this.#sendMarks().then(this.#count));
    } catch (error) {
      this.#log.exception('The notifications stay as they were', error, tag);
    }
  };

  /** Applied at once, and reported to the broker as soon as it can be reached. */
  readonly markRead = (id: string): void => {
    const known = this.#list?.items.find((item) => item.id === id);
    if (known?.isRead || this.#unsent.has(id)) return;
    this.#unsent.add(id);
    this.#log.info(`Mark notification in cache ${id} as read`, storeTag);
    this.unread.next(Math.max(0, this.unread.value - 1));
    if (known && this.#list) this.#publish(this.#list.items, this.#total);
    void this.#queue.run(async () => {
      await this.#sendMarks();
      // It may have been read on another device, and then was not part of the count.
      if (!known) await this.#count();
    });
  };

  dispose(): void {
    this.states.complete();
    this.unread.complete();
    this.isListOpen$.complete();
  }

  get #list(): NotificationList | undefined {
    return this.states.value.data;
  }

  async #loadNewest(): Promise<void> {
    const page = await this.#page(1);
    const newest = new Set(page.items.map(({ id }) => id));
    const known = this.#list?.items ?? [];
    // Without an overlap there would be a gap.
    const isJoined = known.some(({ id }) => newest.has(id));
    this.#logPage(1);
    if (!isJoined && known.length > 0) this.#log.info('Wipe all cache', storeTag);
    this.#publish(isJoined ? [...page.items, ...known] : page.items, page.total);
  }

  #logPage(pageNumber: number): void {
    this.#log.info(`Add page ${pageNumber} to cache`, storeTag);
  }

  #page(pageNumber: number): Promise<NotificationPage> {
    const query = { pageSize, pageNumber };
    return this.#client.send(
      { area: 'notifications', path: 'notifications/', query, bearer: 'user', refusals: noList },
      readNotificationPage,
    );
  }

  /** After a failure the count stays. */
  readonly #count = async (): Promise<void> => {
    try {
      const unread = await this.#client.send(
        { area: 'notifications', path: 'notifications/stats', bearer: 'user', refusals: noCount },
        readUnread,
      );
      // Less than none is no count.
      if (unread >= 0) this.unread.next(Math.max(0, unread - this.#unsent.size));
    } catch (error) {
      this.#log.exception('The unread ones are not counted', error, tag);
    }
  };

  /** Failed ones are retried with the next request. */
  async #sendMarks(): Promise<void> {
    await Promise.all([...this.#unsent].map((id) => this.#sendMark(id)));
  }

  async #sendMark(id: string): Promise<void> {
    try {
      const path = `notifications/${encodeURIComponent(id)}`;
      await this.#client.send({ area: 'notifications', path, method: 'PATCH', bearer: 'user', refusals: notMarked }, () => undefined);
    } catch (error) {
      // The broker does not know the notification: a retry would not help.
      if (!(error instanceof HttpsException && error.status === 404))
        return this.#log.exception('Failed mark notification as read', error, tag);
    }
    this.#unsent.delete(id);
  }

  /** Removes duplicates and keeps read entries read. */
  #publish(items: readonly Notification[], total: number): void {
    const unique = new Map<string, Notification>();
    for (const item of items) if (!unique.has(item.id)) unique.set(item.id, this.#unsent.has(item.id) ? { ...item, isRead: true } : item);
    this.#total = total;
    this.states.next(this.states.value.copyWith({ isLoading: false, data: { items: [...unique.values()], hasMore: unique.size < total } }));
  }
}
