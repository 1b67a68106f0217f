import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, it } from 'vitest';
import { otherBroker } from '../sandbox/otherBroker';
import { usePerson } from './browser';
import { useConfiguredApp } from './configuredApp';
import { press } from './press';
import { setHidden, signIn } from './steps';

interface Books {
  readonly accounts: readonly Readonly<Record<'id' | 'balance' | 'equity' | 'margin', string>>[];
  readonly orders: readonly { readonly accountId: string; readonly symbol: string; readonly stopLoss: string }[];
}

interface HubCall {
  readonly target?: string;
  readonly arguments: readonly string[];
}

const numberIn = (text: string | null): number => Number((text ?? '').replace('−', '-').replace(/[^\d.-]/g, ''));
const tab = (page: Page, name: string) => press(page.getByRole('link', { name, exact: true }));

describe('a broker with names, hosts and currencies of its own', () => {
  const app = useConfiguredApp();
  // West of Greenwich, where midnight in UTC is a day earlier.
  const person = usePerson({ app: app.folder, broker: otherBroker, timezoneId: 'America/New_York' });

  beforeAll(() => {
    const { port } = new URL(person.url);
    app.configure([
      ['key:`web-api`,value:[`/api`]', `key:\`web-api\`,value:["http://rest.localhost:${port}/api"]`],
      ['key:`trading-api`,value:[`/api`]', `key:\`trading-api\`,value:["http://trade.localhost:${port}/api"]`],
      ...['symbols', 'trading'].flatMap((area) => [
        [`path:\`/${area}/1\`,properties:{serverId:\`1\`}`, `path:"/${area}/1",properties:{serverId:"real-3"}`] as const,
        [`path:\`/${area}/2\`,properties:{serverId:\`2\`}`, `path:"/${area}/2",properties:{serverId:"demo-7"}`] as const,
      ]),
      ['messaging:`/outside/chat/messaging`', 'messaging:``'],
    ]);
  });

  it('has the same figures in the app as in its books', async () => {
    const { page, steer } = person;
    const hosts = new Set<string>();
    page.on('request', (request) => {
      const { host, pathname } = new URL(request.url());
      const [, area] = /^\/api\/([\w-]+)\//.exec(pathname) ?? [];
      if (area) hosts.add(`${host.split('.')[0]} ${/^(symbols|trading)$/.test(area) ? 'prices' : 'others'}`);
    });
    const books = async () => (await steer('state')) as Books;
    const account = async () => (await books()).accounts.find(({ id }) => id === '1001');
    const open = async (name: string) => {
      await tab(page, 'Trading');
      await press(page.getByRole('button', { name: new RegExp(`^${name.replace('.', '\\.')}`) }));
    };
    const buy = async (lots: string) => {
      await press(page.getByRole('button', { name: /^Buy/ }));
      await page.getByLabel('Quantity', { exact: true }).fill(lots);
    };
    const confirm = async (name: string) => {
      await press(page.getByRole('button', { name: /^Confirm Buy/ }));
      await page.getByText(new RegExp(`^Bought .* ${name}`)).waitFor();
      await press(page.getByRole('button', { name: 'Back' }));
    };
    await signIn(page);
    await tab(page, 'Profile');
    await press(page.getByRole('button', { name: 'Show amounts' }));

    await tab(page, 'Trading');
    await press(page.getByRole('tab', { name: 'Crypto' }));
    await page.getByRole('button', { name: /^ANTUSD.*Sell ?0\.0000\d{4} ?Buy ?0\.0000\d{4}/ }).waitFor();
    await press(page.getByRole('tab', { name: 'FOREX' }));

    // The day of a candle is the broker's, and its chart is requested by the listed name.
    await open('USDJPY.r');
    const days = page.waitForResponse((response) => response.url().includes('history?SymbolName=USDJPY.r&Period=1440'));
    await press(page.getByRole('button', { name: '1D', exact: true }));
    const [, last] = (await (await days).json()) as readonly { readonly timeStamp: string }[];
    const date = last?.timeStamp.slice(0, 10);
    await page.getByRole('img', { name: new RegExp(`^USDJPY.r, 1D. ${date}:`) }).waitFor();

    await buy('0.10');
    expect(numberIn(await page.getByText(/^Margin/).textContent())).toBeCloseTo(50, 0);
    await press(page.getByRole('button', { name: 'Stop loss: Price' }));
    await press(page.getByRole('option', { name: /^Amount in USD/ }));
    // The sheet with the modes has the same name, and may still be closing.
    await page.getByLabel('Stop loss', { exact: true }).and(page.locator('input')).fill('10');
    await confirm('USDJPY.r');

    await press(page.getByRole('tab', { name: 'Indices' }));
    await open('GER40');
    await buy('0.5');
    await confirm('GER40');
    // Without its currency, only the broker knows what a trade is worth.
    await open('NIKKEI');
    await buy('0.5');
    expect(await page.getByText(/^Margin/).count()).toBe(0);
    expect(await page.getByRole('button', { name: /^Stop loss: / }).count()).toBe(0);
    await confirm('NIKKEI');

    await steer('price/GER40', { percent: 1 });
    await steer('price/NIKKEI', { percent: 1 });
    const moved = (await account())?.equity;
    expect(Number(moved)).toBeGreaterThan(2550);
    // A market that closes in the second of the move would keep the price from before.
    await expect.poll(async () => (await account())?.equity).not.toBe(moved);
    for (const name of ['USDJPY.r', 'GER40', 'NIKKEI']) await steer(`market/${name}`, { open: false, minutes: 60 });
    const calls = (await steer('requests')) as readonly { readonly body?: HubCall }[];
    const subscribed = calls.flatMap(({ body }) =>
      body?.target === 'TrySubscribeQuotes' ? JSON.parse(body.arguments[0] ?? '').symbols : [],
    );
    const listed = otherBroker.instruments.map(({ name }) => name);
    expect(subscribed).toContain('EURUSD.r');
    expect(subscribed.filter((name) => !listed.includes(name))).toEqual([]);

    const header = page.getByRole('banner').locator('strong');
    await expect.poll(async () => numberIn(await header.textContent())).toBe(Number((await account())?.equity));
    await tab(page, 'Portfolio');
    await expect.poll(async () => numberIn(await header.textContent())).toBe(Number((await account())?.equity));

    const before = await account();
    const level = (await books()).orders.find(({ symbol }) => symbol === 'USDJPY.r')?.stopLoss;
    await steer('market/USDJPY.r', { open: true, minutes: 60 });
    const loss = async (): Promise<number> => {
      // Again, because the price may have moved away before the broker has compared it.
      await steer('price/USDJPY.r', { bid: level });
      return Number((await account())?.balance) - Number(before?.balance);
    };
    // With a commission of $1.
    await expect.poll(loss).toBeCloseTo(-11, 0);
    expect([...hosts].sort()).toEqual(['rest others', 'trade prices']);
  });

  it('counts swaps and commission in every figure, whether the price moves or rests', async () => {
    const { page, steer } = person;
    const future = 'ES#H';
    const books = async () => {
      const { accounts, orders } = (await steer('state')) as Books;
      const account = accounts.find(({ id }) => id === '1001');
      const [balance, equity, margin] = [Number(account?.balance), Number(account?.equity), Number(account?.margin)];
      return { balance, equity, margin, profit: Number((equity - balance).toFixed(2)), orders };
    };
    await signIn(page);
    await tab(page, 'Profile');
    await press(page.getByRole('button', { name: 'Show amounts' }));
    await tab(page, 'Trading');
    await press(page.getByRole('tab', { name: 'Indices' }));
    await press(page.getByRole('button', { name: new RegExp(`^${future}`) }));
    await press(page.getByRole('button', { name: /^Buy/ }));
    await page.getByLabel('Quantity', { exact: true }).fill('0.1');
    const margin = numberIn(await page.getByText(/^Margin/).textContent());
    await press(page.getByRole('button', { name: 'Stop loss: Price' }));
    await press(page.getByRole('option', { name: /^Amount in USD/ }));
    await page.getByLabel('Stop loss', { exact: true }).and(page.locator('input')).fill('333.33');
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(new RegExp(`^Bought .* ${future}`)).waitFor();
    const opened = await books();
    expect(margin).toBe(opened.margin);
    expect(Number(opened.orders[0]?.stopLoss) % 0.25).toBe(0);

    await press(page.getByRole('button', { name: 'Back' }));
    await tab(page, 'Portfolio');
    const header = page.getByRole('banner');
    const figures = async () => ({
      equity: numberIn(await header.locator('strong').textContent()),
      profit: numberIn(await header.locator('small').textContent()),
    });
    const meetBooks = async () => {
      const { equity, profit } = await books();
      await expect.poll(figures).toEqual({ equity, profit });
    };
    // A commission of $1, and $0.61 for each night.
    await steer('night', {});
    await expect.poll(async () => (await figures()).profit).toBe(-2.86);
    await meetBooks();
    // Collects all figures that appear, also for a moment.
    await page.evaluate(() => {
      const seen = { equity: new Set<string>(), profit: new Set<string>() };
      const look = (): void => {
        seen.equity.add(document.querySelector('header strong')?.textContent ?? '');
        seen.profit.add(document.querySelector('header small')?.textContent ?? '');
      };
      new MutationObserver(look).observe(document.body, { characterData: true, childList: true, subtree: true });
      look();
      Object.assign(window, { seen });
    });
    const told = [await figures()];
    // While nobody looks, the price moves and another night passes.
    await setHidden(page, true);
    await steer(`price/${encodeURIComponent(future)}`, { bid: '5230.5' });
    await steer('night', {});
    await setHidden(page, false);
    await meetBooks();
    told.push(await figures());
    for (const bid of ['5210.25', '5204.5', '5216']) {
      await steer(`price/${encodeURIComponent(future)}`, { bid });
      await meetBooks();
      told.push(await figures());
    }
    for (const number of ['700001', '500001']) {
      await press(header.getByRole('button').first());
      await press(page.getByRole('dialog').getByText(number));
      await press(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }));
      await header.getByText(number).waitFor();
    }
    await meetBooks();
    told.push({ equity: 10_000, profit: 0 });

    await press(page.locator(`[data-symbol="${future}"] button`).first());
    await press(page.getByRole('button', { name: /^Close trade/ }));
    await page.getByLabel('Quantities', { exact: true }).fill('0.03');
    const asked = page.getByRole('dialog').getByText(/^Profit/);
    // 0.03 lots have won $23.25, and bear their share of the $2.22.
    await expect.poll(async () => numberIn(await asked.textContent())).toBe(22.58);
    const seen = await page.evaluate(() => {
      const { equity, profit } = (window as unknown as { seen: Record<'equity' | 'profit', Set<string>> }).seen;
      return { equity: [...equity], profit: [...profit] };
    });
    expect(seen.equity.map(numberIn)).toEqual(told.map(({ equity }) => equity));
    expect(seen.profit.map(numberIn)).toEqual(told.map(({ profit }) => profit));
    const { balance } = await books();
    await press(page.getByRole('button', { name: 'Confirm' }));
    await expect.poll(async () => (await books()).balance - balance).toBeCloseTo(22.58, 6);
    await meetBooks();
    await press(page.getByRole('tab', { name: 'History' }));
    await page.getByRole('button', { name: new RegExp(`${future}.*22\\.58`) }).waitFor();
  });

  it('writes and takes all decimals of a dinar', async () => {
    const { page, steer } = person;
    await signIn(page, { email: 'jonas@example.com', password: 'Secret123' });
    await press(page.getByRole('button', { name: /^EURUSD/ }));
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: 'Stop loss: Price' }));
    await press(page.getByRole('option', { name: /^Amount \(KWD\)/ }));
    const loss = page.getByLabel('Stop loss', { exact: true }).and(page.locator('input'));
    await loss.fill('1,200');
    await loss.blur();
    await expect.poll(() => loss.inputValue()).toBe('1200');
    await loss.fill('12.125');
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText(/^Bought .* EURUSD/).waitFor();
    const { orders } = (await steer('state')) as Books;
    expect(orders.filter(({ accountId, stopLoss }) => accountId === '1008' && Number(stopLoss) > 0).length).toBe(1);
    await press(page.getByRole('button', { name: 'Back' }));

    await tab(page, 'Profile');
    await press(page.getByRole('button', { name: 'Show amounts' }));
    await page.getByText('KWD\u202f1,500.125').first().waitFor();
    await press(page.getByRole('button', { name: 'Deposit', exact: true }).first());
    // The latest payments below have the same names.
    await page.getByRole('tab', { name: 'Bank card' }).waitFor();
    await press(page.getByRole('button', { name: /^Visa/ }).first());
    const deposit = page.getByLabel('Deposit amount');
    await deposit.fill('12.345');
    expect(await deposit.inputValue()).toBe('12.345');
    await press(page.getByRole('button', { name: 'Back' }));
    await press(page.getByRole('button', { name: 'Back' }));

    await press(page.getByRole('button', { name: 'Withdraw', exact: true }));
    await page.getByText('Withdraw to:').waitFor();
    await press(page.getByRole('button', { name: /First Bank/ }));
    await page.getByLabel('Withdraw amount').fill('1400.125');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Withdrawal completed').waitFor();
    await page.getByText('1,400.125').waitFor();
    const { accounts } = (await steer('state')) as Books;
    expect(accounts.find(({ id }) => id === '1008')?.balance).toBe('100.000');
  });

  it('opens the other chat if its messaging service is for the phone apps only', async () => {
    const { page, steer } = person;
    await steer('config', { zendesk_configuration: JSON.stringify([{ locale: 'en', androidChannelKey: 'key', iosChannelKey: 'key' }]) });
    await signIn(page);
    await tab(page, 'Profile');
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await page.frameLocator('iframe').getByText('Hello Alex Morgan').waitFor();
  });
});
