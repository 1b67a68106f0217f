import { HubFailure } from '../../backend/hub/hubFailures';
import type { Decimal } from '../../core/decimal';
import type { NewOrder, OrderChange } from './tradingHub';

export type OrderCall = readonly [method: string, argument: object];

const types: Record<NewOrder['type'], string> = {
  buy: 'BUY',
  sell: 'SELL',
  buyLimit: 'BUY_LIMIT',
  sellLimit: 'SELL_LIMIT',
  buyStop: 'BUY_STOP',
  sellStop: 'SELL_STOP',
};

function call(method: string, isValid: boolean, argument: object): OrderCall {
  if (!isValid) throw new HubFailure({ cause: `${method} is invalid` });
  return [method, argument];
}

/** Builds the calls for orders. Invalid ones are never sent. */
export const orderCalls = {
  place({ type, symbol, volume, price, stopLoss, takeProfit }: NewOrder): OrderCall {
    const isAtMarket = type === 'buy' || type === 'sell';
    return call('PlaceOrder', symbol !== '' && volume.gt(0) && (isAtMarket || (price?.gt(0) ?? false)), {
      OrderType: types[type],
      Symbol: symbol,
      Volume: volume,
      Price: isAtMarket ? 0 : price,
      StopLoss: stopLoss ?? 0,
      TakeProfit: takeProfit ?? 0,
      Comment: '',
    });
  },

  modify: ({ orderId, price, stopLoss, takeProfit }: OrderChange): OrderCall =>
    call('ModifyOrder', orderId > 0 && price.gt(0), {
      OrderId: orderId,
      Price: price,
      StopLoss: stopLoss ?? 0,
      TakeProfit: takeProfit ?? 0,
    }),

  delete: (orderId: number): OrderCall => call('DeleteOrder', orderId > 0, { OrderId: orderId }),

  close: (orderId: number, volume: Decimal): OrderCall =>
    call('CloseOrder', orderId > 0 && volume.gt(0), { OrderId: orderId, Volume: volume }),
};
