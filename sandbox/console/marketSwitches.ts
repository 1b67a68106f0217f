import { Failure } from '../http/failure';
import type { Call, Routes } from '../http/routes';
import type { TradingAccount } from '../market/accounts';
import type { Instrument } from '../market/instruments';
import { moneyText } from '../market/rates';
import type { World } from '../world';
import { missing } from './missing';

/** One week: the next opening and closing are searched hour by hour. */
const maxMinutes = 7 * 24 * 60;

/** Changes trading accounts, opens and closes markets, moves prices, and books swaps. */
export function marketSwitches(routes: Routes, { market }: World): void {
  const account = (call: Call): TradingAccount => market.ledger.account(call.parameter('id')) ?? missing('account');

  routes.open('POST', '/sandbox/accounts/:id', (call) => {
    const { body } = call;
    const change = {
      enabled: body.maybe('enabled', body.flag),
      readOnly: body.maybe('readOnly', body.flag),
      isArchived: body.maybe('isArchived', body.flag),
      balance: body.maybe('balance', body.decimal),
      leverage: body.maybe('leverage', body.count),
    };
    const changed = account(call);
    const { balance } = change;
    if (balance && !balance.eq(moneyText(balance, changed.currency))) throw Failure.field('balance', 'invalid_balance');
    market.ledger.update(changed, Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined)));
  });

  const instrument = (call: Call): Instrument => market.find(call.parameter('name')) ?? missing('instrument');

  routes.open('POST', '/sandbox/market/:name', (call) => {
    const { body } = call;
    const change = {
      open: body.maybe('open', body.flag),
      minutes: body.maybe('minutes', body.count),
      tradeMode: body.maybe('tradeMode', () => body.oneOf('tradeMode', [0, 1, 2])),
      holiday: body.maybe('holiday', body.flag),
    };
    if (change.minutes && change.minutes > maxMinutes)
      throw Failure.field('minutes', 'min_max_restriction', { min: '1', max: String(maxMinutes) });
    market.sessions.force(instrument(call), Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined)));
  });

  routes.open('POST', '/sandbox/price/:name', (call) => {
    const { body } = call;
    const { name } = instrument(call);
    const field = body.has('bid') ? 'bid' : 'percent';
    const value = body.decimal(field);
    if (!market.movePrice(name, field === 'bid' ? { bid: value } : { percent: value.toNumber() }))
      throw Failure.field(field, 'invalid_value');
  });

  routes.open('POST', '/sandbox/night', ({ body }) => {
    const id = body.maybe('accountId', body.text);
    market.passNight(id === undefined ? undefined : (market.ledger.account(id) ?? missing('account')));
  });
}
