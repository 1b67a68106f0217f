import { optionalBool, readableList, required, requiredTime } from '../../core/wire/json';

/** The broker writes its notifications in English, whatever the app's language is. */
export const notificationLanguage = 'en';

/** An entry in the user's list of notifications. */
export interface Notification {
  readonly id: string;
  readonly date: Date;
  /** Title. */
  readonly source: string;
  readonly content: string;
  readonly isRead: boolean;
}

export interface NotificationPage {
  readonly items: readonly Notification[];
  /** Total number. */
  readonly total: number;
}

function readNotification(json: unknown): Notification {
  const map = required(json, 'map', 'readNotification');
  return {
    id: typeof map.id === 'number' ? String(map.id) : required(map.id, 'string', 'id'),
    date: requiredTime(map.date, 'date'),
    source: required(map.source, 'string', 'source'),
    content: required(map.content, 'string', 'content'),
    isRead: optionalBool(map.read, 'read') ?? false,
  };
}

export function readNotificationPage(json: unknown): NotificationPage {
  const map = required(json, 'map', 'readNotificationPage');
  return {
    items: readableList(map.result, readNotification, 'notifications'),
    total: required(required(map.page, 'map', 'page').total, 'int', 'total'),
  };
}

export const readUnread = (json: unknown): number => required(required(json, 'map', 'readUnread').unread, 'int', 'unread');
