import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import { periods } from '../market/candles';
import { categoriesJson, historyJson } from '../market/marketJson';
import type { World } from '../world';

const serverIds = ['1', '2'];

export function symbolRoutes(routes: Routes, { market }: World): void {
  routes.user('GET', '/api/symbols/:serverId/v1/categories/search', (call) => {
    const serverId = call.parameter('serverId');
    if (!serverIds.includes(serverId)) throw new Failure(501);
    const group = call.query.text('UserGroup');
    const accounts = market.ledger.accountsOf(call.client.id).filter((each) => each.serverId === serverId && each.group === group);
    const leverage = accounts.length > 0 ? Math.min(...accounts.map((each) => each.leverage)) : 100;
    return categoriesJson(market, { leverage, currency: accounts[0]?.currency ?? 'USD' }, call.origin);
  });

  routes.user('GET', '/api/symbols/:serverId/v1/history', (call) => {
    if (!serverIds.includes(call.parameter('serverId'))) throw new Failure(501);
    const { query } = call;
    const [name, period] = [query.text('SymbolName'), query.oneOf('Period', periods)];
    const [limit, offset] = [query.integer('Limit'), query.integer('Offset')];
    if (limit < 1 || limit > 1000) throw Failure.field('Limit', 'min_max_restriction', { min: '1', max: '1000' });
    if (offset < 0) throw Failure.field('Offset', 'invalid_value');
    if (!market.find(name)) throw new Failure(404);
    return historyJson(market, name, period, limit, offset);
  });
}
