import { DisabledAccountFailure, HubFailure, UserLoginFailure } from '../../backend/hub/hubFailures';
import { type L10NMessage, serviceUnavailable } from '../../core/failures';
import { keysOf } from '../../core/keysOf';
import { isObject, type JsonObject } from '../../core/wire/json';
import { RefusedFailure, StatusFailure } from './tradingFailures';

const statuses = {
  GetOpenedOrders: ['errorInvalidData', 'errorUnknown'],
  GetOrdersHistory: ['errorInvalidData', 'errorUnknown'],
  PlaceOrder: [
    'errorNoMoney',
    'errorBadVolume',
    'errorBadStops',
    'errorSymbolPriceNotExist',
    'errorTradeCheckStopsFail',
    'errorConSymbolNotFound',
    'errorConGroupNotFound',
    'errorConGroupSecNotFound',
    'errorConGroupSecTradeDisabled',
    'errorInvalidData',
    'errorTradeSessionIsNotActive',
    'errorHoliday',
    'errorGetTradeRecords',
    'errorLimitPositions',
    'errorServerRightsConfiguration',
    'errorSymbolTradeDisabled',
    'errorSymbolTradeCloseOnly',
    'errorUnknown',
  ],
  ModifyOrder: [
    'errorInvalidData',
    'errorGetOrder',
    'errorIncorrectCantModifyInState',
    'errorTradeCheckStopsFail',
    'errorTradeRecordLoginMismatch',
    'errorTradeSessionIsNotActive',
    'errorHoliday',
    'errorConGroupSecNotFound',
    'errorConGroupSecTradeDisabled',
    'errorSymbolPriceNotExist',
    'errorConSymbolNotFound',
    'errorOrderFreeze',
    'errorServerRightsConfiguration',
    'errorSymbolTradeDisabled',
    'errorUnknown',
  ],
  DeleteOrder: [
    'errorTradeRecordNotFound',
    'errorGetTradeRecordException',
    'errorInvalidData',
    'errorTradeRecordLoginMismatch',
    'errorTradeSessionIsNotActive',
    'errorSymbolPriceNotExist',
    'errorHoliday',
    'errorConSymbolNotFound',
    'errorConGroupSecNotFound',
    'errorConGroupSecTradeDisabled',
    'errorCantDeleteNotPendingOrders',
    'errorIncorrectOrderState',
    'errorOrderFreeze',
    'errorServerRightsConfiguration',
    'errorUnknown',
  ],
  CloseOrder: [
    'errorOrderNotFound',
    'errorInvalidData',
    'errorSymbolPriceNotExist',
    'errorGetTradeRecord',
    'errorTradeRecordLoginMismatch',
    'errorTradeSessionIsNotActive',
    'errorHoliday',
    'errorConSymbolNotFound',
    'errorConGroupSecNotFound',
    'errorConGroupSecTradeDisabled',
    'errorOrderFreeze',
    'errorBadVolume',
    'errorServerRightsConfiguration',
    'errorSymbolTradeDisabled',
    'errorUnknown',
  ],
} as const;

/** Names by which support finds refusals in the log. */
const failureNames: ReadonlyMap<string, string> = new Map([
  ['PlaceOrder', 'OrderPlaceFailure'],
  ['TrySubscribeQuotes', 'QuotesSubscribeFailure'],
  ['TrySubscribeRates', 'RatesSubscriptionFailure'],
  ['TryUnsubscribeRates', 'RatesSubscriptionFailure'],
]);

const success = 1;
const refused = 2;
const firstError = 2;
const userDisabled = 2;

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

function messageOf(reply: JsonObject): L10NMessage | undefined {
  const message = { l10NKey: text(reply.localizationKey), defaultValue: text(reply.localizationDefault) };
  return message.l10NKey || message.defaultValue ? message : undefined;
}

function checkAccess(reply: unknown, name: string | undefined): JsonObject {
  if (!isObject(reply)) throw new HubFailure({ name });
  const message = messageOf(reply);
  const failure = { ...(message && { message }), cause: reply.exception, name };
  if (reply.accessFailed === refused) throw new RefusedFailure(failure);
  if (reply.exception !== null && reply.exception !== undefined) throw new HubFailure(failure);
  return reply;
}

/** The trading server has lost the login, as after its restart. */
export const isLoggedOut = (reply: unknown): boolean => isObject(reply) && reply.exception === 'NotLoggedIn';

/** Returns the reply of a successful call; throws the matching failure for any other. */
export function checkReply(method: string, reply: unknown): JsonObject {
  const failureName = failureNames.get(method);
  const checked = checkAccess(reply, failureName);
  const { status } = checked;
  if (status === undefined || status === null || status === success) return checked;
  const message = messageOf(checked);
  if (typeof status !== 'number' || status < firstError) throw new HubFailure({ ...(message && { message }), name: failureName });
  const known = keysOf(statuses).find((name) => name === method);
  const members: readonly string[] = known ? statuses[known] : [];
  throw new StatusFailure(members[status - firstError] ?? 'errorUnknown', message, failureName);
}

export function checkLogin(reply: unknown): void {
  if (!isObject(reply)) throw new UserLoginFailure({ message: serviceUnavailable });
  if (reply.status === userDisabled) {
    const message = {
      l10NKey: 'TradeApi_EUserLoginResponseStatus_ErrorUserDisabled',
      defaultValue: 'Trade account authentication error: User disabled',
    };
    throw new DisabledAccountFailure({ message });
  }
  if (reply.status !== success || reply.accessFailed === refused || (reply.exception ?? null) !== null) {
    throw new UserLoginFailure({ message: serviceUnavailable });
  }
}
