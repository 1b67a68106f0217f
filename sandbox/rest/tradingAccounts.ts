import { isUsable, mayPayOut } from '../clients/money';
import type { Client } from '../clients/state';
import { Failure } from '../http/failure';
import type { Routes, UserCall } from '../http/routes';
import type { TradingAccount } from '../market/accounts';
import { moneyText } from '../market/rates';
import type { World } from '../world';
import { accountTypes, firstDeposit } from './accountTypes';

const leverages = { demo: [50, 100, 200], live: [50, 100, 200, 400, 500] };
const balances = ['1000', '10000', '50000'];
const interval = 10_000;

type Kind = 'demo' | 'live';

export function tradingAccountRoutes(routes: Routes, { clock, market, store }: World): void {
  const accountJson = (account: TradingAccount): object => {
    const type = accountTypes.findIndex(({ name }) => name === account.type);
    const figures = market.figures(account);
    const action = (name: string, key: string, enabled = isUsable(account)): object => ({
      name,
      nameLocalization: { key: `trading_account_action_name_${key}` },
      enabled,
    });
    return {
      id: account.id,
      tradingAccountNumber: account.number,
      currency: account.currency,
      group: account.group,
      tradingAccountType: type,
      tradingAccountTypeName: accountTypes[type]?.title,
      tradingAccountTypeNameLocalization: { key: `account_type_${account.type}` },
      serverId: account.serverId,
      serverName: account.live ? 'QRV-Live' : 'QRV-Demo',
      serverNameLocalization: { key: '' },
      ...serverType(account.live ? 'live' : 'demo'),
      isPrimary: account.isPrimary,
      actions: account.live
        ? [
            action('CreateDeposit', 'create_deposit'),
            action('CreateWithdrawal', 'create_withdrawal', mayPayOut(account)),
            action('CreateInternalTransfer', 'create_internal_transfer'),
          ]
        : [],
      enabled: account.enabled,
      isArchived: account.isArchived,
      readOnly: account.readOnly,
      leverage: account.leverage,
      freeMargin: moneyText(figures.free, account.currency),
      balance: moneyText(figures.balance, account.currency),
      equity: moneyText(figures.equity, account.currency),
    };
  };

  routes.user('GET', '/api/trading-accounts/v4/items', ({ client }) => market.ledger.accountsOf(client.id).map(accountJson));

  const asked = ({ query, client }: UserCall): TradingAccount => {
    const account = ownAccount(market.ledger.accountsOf(client.id), query.integer('TradingAccount'));
    if (!account) throw new Failure(404);
    return account;
  };

  routes.user('GET', '/api/trading-accounts/v1/trading-accounts', (call) => {
    const { number } = asked(call);
    return { applicationId: 1, tradingAccount: Number(number), settings: store.state.accountSettings[number] ?? {} };
  });

  routes.user('POST', '/api/trading-accounts/v1/trading-accounts', (call) => {
    const { number } = asked(call);
    store.state.accountSettings[number] = { ...store.state.accountSettings[number], ...call.body.texts('settings') };
  });

  for (const kind of ['demo', 'live'] as const) {
    routes.user('GET', `/api/trading-accounts/v1/trading-account-types/available-options/${kind}`, () => ({
      items: accountTypes.map((type, id) => ({
        id,
        name: type.title,
        nameLocalization: { key: `account_type_${type.name}` },
        ...serverType(kind),
        isDefault: id === 0,
        allowedLeverages: leverages[kind],
        defaultLeverage: kind === 'demo' ? 100 : 200,
        allowedBalances: kind === 'demo' ? balances : [],
        defaultDeposit: kind === 'demo' ? '10000' : null,
        minDeposit: kind === 'demo' ? '0' : firstDeposit,
        maxDeposit: kind === 'demo' ? '50000' : null,
        minSpread: type.minSpread,
        minTradeSize: '0.01',
        maxTradeSize: '50',
        standardLot: type.name === 'cent' ? '1000' : '100000',
        maxOpenPosition: '200',
        stopOut: '50',
      })),
      unavailableTradingAccountReason: null,
    }));

    routes.user('POST', `/api/trading-accounts/v1/items/${kind}`, ({ body, client }) => {
      const type = accountTypes[body.integer('tradingAccountType')];
      if (!type) throw Failure.field('tradingAccountType', 'trading_account_type_unavailable');
      const leverage = body.integer('leverage');
      if (!leverages[kind].includes(leverage)) throw Failure.field('leverage', 'invalid_leverage');
      const balance = kind === 'demo' ? (body.maybe('balance', body.decimal)?.toFixed() ?? '10000') : '0';
      if (kind === 'demo' && !balances.includes(balance)) throw Failure.field('balance', 'invalid_balance');
      takeTurn(client, kind, clock.now());
      return accountJson(market.ledger.open({ clientId: client.id, live: kind === 'live', type: type.name, leverage, balance }));
    });
  }
}

export function ownAccount(accounts: readonly TradingAccount[], number: number | string): TradingAccount | undefined {
  return accounts.find((account) => account.number === String(number));
}

function serverType(kind: Kind): object {
  return kind === 'live'
    ? { serverType: 1, serverTypeName: 'Real', serverTypeNameLocalization: { key: 'trading_server_type_name_real' } }
    : { serverType: 0, serverTypeName: 'Demo', serverTypeNameLocalization: { key: 'trading_server_type_name_demo' } };
}

function takeTurn(client: Client, kind: Kind, now: number): void {
  if (now - (client.opened[kind] ?? 0) < interval) throw Failure.code('trading_account_creation_time_interval_limit');
  client.opened[kind] = now;
}
