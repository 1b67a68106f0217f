import { namedException } from '../../backend/http/failures';

export const GetNotificationStatsException = namedException('GetNotificationStatsException');
export const GetNotificationsListException = namedException('GetNotificationsListException');
export const MarkNotificationAsReadFailure = namedException('MarkNotificationAsReadRequest');
