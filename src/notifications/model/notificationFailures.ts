import { HttpsException } from '../../backend/http/failures';

export class GetNotificationStatsException extends HttpsException {
  override readonly name = 'GetNotificationStatsException';
}

export class GetNotificationsListException extends HttpsException {
  override readonly name = 'GetNotificationsListException';
}

export class MarkNotificationAsReadException extends HttpsException {
  override readonly name = 'MarkNotificationAsReadException';
}
