/** Possible errors of each call, numbered from 2, with the message for users. */
export const statuses = {
  UserLogin: [
    ['ErrorUserDisabled', 'Trade account authentication error: User disabled'],
    ['ErrorInvalidData', 'Trade account authentication error: Invalid data'],
    ['ErrorUserMt4AccountValidationFailedNotFound', 'Mt4 account validation error: Not found'],
    ['ErrorUserMt4AccountValidationServiceUnavailable', 'Mt4 account validation error: Service unavailable'],
    ['ErrorUserMt4AccountValidationAccessTokenEmpty', 'Mt4 account validation error: Access token empty'],
    ['ErrorUnknown', 'Trade account authentication error: Unknown error'],
    ['ErrorServiceUnavailable', 'Service is unavailable'],
  ],
  PlaceOrder: [
    ['ErrorNoMoney', 'Place order error: Insufficient balance'],
    ['ErrorBadVolume', 'Place order error: Invalid order quantity value'],
    ['ErrorBadStops', 'Place order error: Invalid Stop Loss or Take Profit'],
    ['ErrorSymbolPriceNotExist', 'Place order error: Symbol price does not exist'],
    ['ErrorTradeCheckStopsFail', 'Place order error: Trade check failed for Stop Loss or Take Profit'],
    ['ErrorConSymbolNotFound', 'Place order error: Symbol configuration not found on trading server'],
    ['ErrorConGroupNotFound', 'Place order error: Account group configuration not found on trading server'],
    ['ErrorConGroupSecNotFound', 'Place order error: Account group security configuration not found on trading server'],
    ['ErrorConGroupSecTradeDisabled', 'Place order error: Symbol is disabled for account group'],
    ['ErrorInvalidData', 'Place order error: Invalid data'],
    ['ErrorTradeSessionIsNotActive', 'Place order error: Trade session is not active'],
    ['ErrorHoliday', 'Place order error: Trade session is closed due to market holiday'],
    ['ErrorGetTradeRecords', 'Place order error: Get trade records error'],
    ['ErrorLimitPositions', 'Place order error: Number of open positions limit reached'],
    ['ErrorServerRightsConfiguration', 'Unexpected error, please try again'],
    ['ErrorSymbolTradeDisabled', 'Place order error: Symbol trade mode is off'],
    ['ErrorSymbolTradeCloseOnly', 'Place order error: Symbol trade mode is close only'],
    ['ErrorUnknown', 'Place order error: Unknown error'],
  ],
  ModifyOrder: [
    ['ErrorInvalidData', 'Modify order error: Invalid data'],
    ['ErrorGetOrder', 'Modify order error: Get order error'],
    ['ErrorIncorrectCantModifyInState', 'Modify order error: Order state does not allow to modify order (order either closed or deleted)'],
    ['ErrorTradeCheckStopsFail', 'Modify order error: Trade check failed for Stop Loss or Take Profit'],
    ['ErrorTradeRecordLoginMismatch', 'Modify order error: Trade record login mismatch'],
    ['ErrorTradeSessionIsNotActive', 'Modify order error: Trade session is not active'],
    ['ErrorHoliday', 'Modify order error: Trade session is closed due to market holiday'],
    ['ErrorConGroupSecNotFound', 'Modify order error: Account group security configuration not found on trading server'],
    ['ErrorConGroupSecTradeDisabled', 'Modify order error: Symbol is disabled for account group'],
    ['ErrorSymbolPriceNotExist', 'Modify order error: Symbol price not exist'],
    ['ErrorConSymbolNotFound', 'Modify order error: Symbol configuration not found on trading server'],
    ['ErrorOrderFreeze', 'Modify order error: Order freeze - Limit, Stop Loss or Take Profit price is too close to activation'],
    ['ErrorServerRightsConfiguration', 'Unexpected error, please try again'],
    ['ErrorSymbolTradeDisabled', 'Modify order error: Symbol trade mode is off'],
    ['ErrorUnknown', 'Modify order error: Unknown error'],
  ],
  DeleteOrder: [
    ['ErrorTradeRecordNotFound', 'Cancel order error: Trade record not found'],
    ['ErrorGetTradeRecordException', 'Cancel order error: Get trade record exception'],
    ['ErrorInvalidData', 'Cancel order error: Invalid data'],
    ['ErrorTradeRecordLoginMismatch', 'Cancel order error: Trade record login mismatch'],
    ['ErrorTradeSessionIsNotActive', 'Cancel order error: Trade session is not active'],
    ['ErrorSymbolPriceNotExist', 'Cancel order error: Symbol price does not exist'],
    ['ErrorHoliday', 'Cancel order error: Trade session is closed due to market holiday'],
    ['ErrorConSymbolNotFound', 'Cancel order error: Symbol configuration not found on trading server'],
    ['ErrorConGroupSecNotFound', 'Cancel order error: Account group security configuration not found on trading server'],
    ['ErrorConGroupSecTradeDisabled', 'Cancel order error: Symbol is disabled for account group'],
    ['ErrorCantDeleteNotPendingOrders', 'Cancel order error: Too late to cancel, order has been executed'],
    [
      'ErrorIncorrectOrderState',
      'Cancel order error: Order status does not allow you to cancel the order (order either executed or deleted)',
    ],
    ['ErrorOrderFreeze', 'Cancel order error: Order freeze - Limit, Stop Loss or Take Profit price is too close to activation'],
    ['ErrorServerRightsConfiguration', 'Unexpected error, please try again'],
    ['ErrorUnknown', 'Cancel order error: Unknown error'],
  ],
  CloseOrder: [
    ['ErrorOrderNotFound', 'Close trade error: Trade not found'],
    ['ErrorInvalidData', 'Close trade error: Invalid data'],
    ['ErrorSymbolPriceNotExist', 'Close trade error: Symbol price does not exist'],
    ['ErrorGetTradeRecord', 'Close trade error: Cannot get trade record'],
    ['ErrorTradeRecordLoginMismatch', 'Close trade error: Trade record login mismatch'],
    ['ErrorTradeSessionIsNotActive', 'Close trade error: Trade session is not active'],
    ['ErrorHoliday', 'Close trade error: Trade session is closed due to market holiday'],
    ['ErrorConSymbolNotFound', 'Close trade error: Symbol configuration not found on trading server'],
    ['ErrorConGroupSecNotFound', 'Close trade error: Account group security configuration not found on trading server'],
    ['ErrorConGroupSecTradeDisabled', 'Close trade error: Symbol is disabled for account group'],
    ['ErrorOrderFreeze', 'Close trade error: Trade freeze - Stop Loss or Take Profit price is too close to activation'],
    ['ErrorBadVolume', 'Close trade error: Invalid trade quantity value'],
    ['ErrorServerRightsConfiguration', 'Unexpected error, please try again'],
    ['ErrorSymbolTradeDisabled', 'Close trade error: Symbol trade mode is off'],
    ['ErrorUnknown', 'Close trade error: Unknown error'],
  ],
  GetOpenedOrders: [
    ['ErrorInvalidData', 'Get opened orders error: Invalid data'],
    ['ErrorUnknown', 'Get opened orders error: Unknown error'],
  ],
  GetOrdersHistory: [
    ['ErrorInvalidData', 'Get trades history error: Invalid data'],
    ['ErrorUnknown', 'Get trades history error: Unknown error'],
  ],
} as const;

/**
 * Names of the calls that have an error list. The type comes from the table's keys, so a call
 * added there is accepted by statusNumber and statusMessage at once, while a misspelled one does
 * not compile.
 */
export type StatusCall = keyof typeof statuses;
/**
 * Error names of one call as a union of literals: [number] picks the entries of its list and [0]
 * the name in each. GetOpenedOrders gives 'ErrorInvalidData' | 'ErrorUnknown'. This depends on the
 * table being declared as const; otherwise each name would widen to string.
 */
export type StatusName<Call extends StatusCall> = (typeof statuses)[Call][number][0];

/**
 * Number of the first entry of each list. The other numbers follow from the position alone, so
 * inserting, removing or reordering entries renumbers those behind them; a new error leaves the
 * existing numbers as they are only at the end of its list.
 */
const firstNumber = 2;

/**
 * Adds the entry's index in the list of this call to the first number. The same name can therefore
 * have different numbers: ErrorBadVolume has index 1 for PlaceOrder and gives 3, but index 11 for
 * CloseOrder and gives 13. The name is a plain string, not a StatusName; one that is not in the
 * list has index -1 and gives 1, the number for which statusMessage returns empty texts.
 */
export const statusNumber = (call: StatusCall, name: string): number => statuses[call].findIndex(([each]) => each === name) + firstNumber;

/** Message key and text of a status number; numbers not in the list count as unknown errors. */
export function statusMessage(call: StatusCall, number: number): { localizationKey: string; localizationDefault: string } {
  // 1 lies just below the first error and has no entry. It must be handled before the lookup:
  // index 1 - 2 = -1 finds nothing, and the fallback below would turn it into an unknown error.
  if (number === 1) return { localizationKey: '', localizationDefault: '' };
  // The wider type turns the tuples of the calls, which differ in length and literals, into one
  // list of string pairs, so that the lookup and the search below are typed alike for each call.
  const list: readonly (readonly [string, string])[] = statuses[call];
  // Reverses statusNumber: for PlaceOrder, 4 becomes index 2, which is ErrorBadStops. Numbers such
  // as 0 or 99 find no entry and take the call's own ErrorUnknown; it is searched by name because
  // its position differs between the lists. Each list has this entry, so the empty pair is needed
  // only for the types.
  const [name, text] = list[number - firstNumber] ?? list.find(([each]) => each === 'ErrorUnknown') ?? ['', ''];
  // The key holds the call as well as the error name, so that equal names of different calls have
  // separate texts. Number 2 of PlaceOrder gives TradeApi_EPlaceOrderResponseStatus_ErrorNoMoney.
  // Renaming an entry in the table also changes its key.
  return { localizationKey: `TradeApi_E${call}ResponseStatus_${name}`, localizationDefault: text };
}
