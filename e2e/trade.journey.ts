import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { type Person, usePerson } from './browser';
import { press, touch } from './press';
import { alex, leaveForTenMinutes, signIn, typeCode } from './steps';

interface Order {
  readonly accountId: string;
  readonly id: number;
  readonly symbol: string;
  readonly lots: string;
  readonly price: string;
  readonly stopLoss: string;
}

interface Books {
  readonly accounts: readonly { readonly id: string; readonly balance: string; readonly equity: string; readonly margin: string }[];
  readonly orders: readonly Order[];
}

/** The broker's own records. */
async function booksOf({ steer }: Person) {
  const { accounts, orders } = (await steer('state')) as Books;
  const account = accounts.find(({ id }) => id === alex.accountId);
  if (!account) throw new Error('The account is gone');
  return { ...account, orders: orders.filter(({ accountId }) => accountId === alex.accountId) };
}

const tab = (page: Page, name: string) => page.getByRole('link', { name, exact: true });

const confirm = (page: Page) => page.getByRole('button', { name: /^(Confirm (Buy|Sell)|Place .* Order)/ });

async function openPortfolio(page: Page): Promise<void> {
  await press(tab(page, 'Portfolio'));
  await page.getByRole('tab', { name: 'Trades' }).waitFor();
}

describe('trading', () => {
  const person = usePerson();

  it('opens a trade, sets its stops, closes it in two parts and finds it in the history', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await page.getByLabel('Quantity', { exact: true }).fill('0.10');
    await page.getByLabel('Quantity', { exact: true }).press('Enter');
    await page.getByLabel('Stop loss', { exact: true }).fill('9');
    await page.getByText('BUY order Stop Loss should be below').first().waitFor();
    await press(confirm(page));
    await page.getByLabel('Stop loss', { exact: true }).fill('');
    await press(confirm(page), { times: 2 });
    await press(page.getByText(/^Bought 0.1 EURUSD at \$\d\.\d{5}\s+ECN Trading Account · 500001/));

    await press(page.getByRole('switch', { name: 'Stop loss' }));
    await page.reload();
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByText('Order modified').waitFor();
    const [order, ...others] = (await booksOf(person)).orders;
    expect(others).toEqual([]);
    expect(Number(order?.stopLoss)).toBeGreaterThan(0);

    await openPortfolio(page);
    for (const [volume, rest] of [
      ['0.04', '0.06'],
      ['0.06', undefined],
    ]) {
      const card = page.locator('[data-symbol="EURUSD"]');
      if ((await card.getByRole('button').first().getAttribute('aria-expanded')) === 'false') await press(card.getByRole('button').first());
      // The second tap must not reach the dialog that the first one opens.
      await press(card.getByRole('button', { name: /^Close trade/ }), { times: 2 });
      await page.getByLabel('Quantities', { exact: true }).fill(volume ?? '');
      // Only closes the keyboard.
      await page.getByLabel('Quantities', { exact: true }).press('Enter');
      // The phone reloads the page before the user goes on.
      if (rest) await page.reload().then(() => typeCode(page, '123456'));
      await press(page.getByRole('button', { name: 'Confirm' }));
      await expect.poll(async () => (await booksOf(person)).orders[0]?.lots).toBe(rest);
    }
    await page.getByText('No trades found for the selected account.').waitFor();
    await press(page.getByRole('tab', { name: 'History' }));
    await press(page.getByRole('button', { name: /EURUSD.*\+0\.06/ }));
    await page.getByText('Trade overview').waitFor();
  });

  it.each(['light', 'dark'] as const)('passes the accessibility check in %s', async (colorScheme) => {
    const { page } = person;
    await page.emulateMedia({ colorScheme });
    await signIn(page);
    const faults: Record<string, readonly string[]> = {};
    const check = async (name: string): Promise<void> => {
      const found = await accessibilityFaults(page);
      if (found.length > 0) faults[name] = found;
    };
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await page.getByLabel('Take profit', { exact: true }).fill('0');
    await check('order sheet');
    await page.getByLabel('Take profit', { exact: true }).fill('');
    await press(confirm(page));
    await page.getByText(/^Bought/).waitFor();
    await openPortfolio(page);
    await press(page.locator('[data-symbol] button').first());
    await check('trades');
    await press(page.getByRole('button', { name: /^Buy .*@/ }).last());
    await press(page.getByRole('switch', { name: 'Stop loss' }));
    await check('details');
    await page.goBack();
    await press(page.getByRole('tab', { name: 'History' }));
    await check('history');
    await press(page.getByRole('button', { name: /EURUSD/ }).first());
    await page.getByText('Trade overview').waitFor();
    await check('overview');
    expect(faults).toEqual({});
  });

  it('places no second order when the response is lost', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByText('XAUUSD').first().or(page.getByText('EURUSD').first()).first());
    await steer('faults', { kind: 'hub-lost-reply', target: 'PlaceOrder', times: 1 });
    await press(page.getByRole('button', { name: /^Sell/ }));
    await press(confirm(page));
    await page.getByText('We are finding out what became of your request').waitFor();
    await page.getByText(/^Sold 0.01/).waitFor();
    expect((await booksOf(person)).orders).toHaveLength(1);
  });

  it('takes no order at a price from before a pause, even if the connection has died meanwhile', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await steer('faults', { kind: 'hub-silent' });
    await steer('price/EURUSD', { bid: '1.2' });
    await leaveForTenMinutes(page);
    expect(await confirm(page).isEnabled()).toBe(false);
    await page.getByRole('dialog').getByText('Connecting...').waitFor();
    await steer('faults', undefined, 'DELETE');
    await press(confirm(page));
    await page.getByText(/^Bought 0.01 EURUSD at \$1\.2/).waitFor();
  });

  it('keeps the active field visible above the keyboard, and focuses the invalid one', async () => {
    const { page } = person;
    await page.addInitScript(() => {
      // On some phones the keyboard covers the page, and only the visual viewport changes.
      const view = Object.assign(new EventTarget(), { scale: 1, offsetTop: 0, covered: 0 });
      const tell = () => view.dispatchEvent(new Event('resize'));
      const cover = (covered: number) => {
        view.covered = covered;
        tell();
      };
      Object.defineProperty(view, 'height', { get: () => innerHeight - view.covered });
      Object.defineProperty(window, 'visualViewport', { value: view });
      Object.assign(window, { cover });
      addEventListener('resize', tell);
    });
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('radio', { name: 'Pending' }));
    const isInSight = (field: Element): boolean => {
      const { x, y, width, bottom } = field.getBoundingClientRect();
      const middle = x + width / 2;
      return [y + 2, bottom - 2].every((height) => document.elementFromPoint(middle, height) === field);
    };
    for (const [width, height, left] of [
      [320, 568, 308],
      [375, 812, 477],
      [812, 375, 215],
    ] as const) {
      const open = {
        over: async () => page.evaluate(`cover(${height - left})`),
        beside: () => page.setViewportSize({ width, height: left }),
      };
      for (const way of ['over', 'beside'] as const) {
        for (const label of ['Stop loss', 'Quantity', 'When price is', 'Take profit']) {
          await page.setViewportSize({ width, height });
          await page.evaluate('cover(0)');
          const field = page.getByLabel(label, { exact: true });
          await press(field);
          await open[way]();
          await expect.poll(() => field.evaluate(isInSight), { message: `${label} ${way} ${left}` }).toBe(true);
          expect(((await field.boundingBox())?.y ?? 999) + 24).toBeLessThan(left);
        }
      }
    }
    // An iPhone tells of the keyboard's end before the new height can be read.
    await page.evaluate('cover(200), setTimeout(() => Object.assign(visualViewport, { covered: 0 }), 30)');
    await expect.poll(() => page.evaluate("document.documentElement.style.getPropertyValue('--keyboard')")).toBe('0px');
    await page.setViewportSize({ width: 320, height: 568 });
    await page.getByLabel('Quantity', { exact: true }).fill('1234.56');
    expect(await page.getByLabel('Quantity', { exact: true }).evaluate((field) => field.scrollWidth - field.clientWidth)).toBe(0);
    await page.setViewportSize({ width: 375, height: 812 });
    await press(page.getByRole('radio', { name: 'Market' }));
    // Digits from an Arabic keyboard.
    await page.getByLabel('Quantity', { exact: true }).fill('٩٩');
    expect(await page.getByLabel('Quantity', { exact: true }).inputValue()).toBe('99');
    await press(page.getByLabel('Take profit', { exact: true }));
    await press(confirm(page));
    expect(await page.getByLabel('Quantity', { exact: true }).evaluate((field) => field === document.activeElement)).toBe(true);
    expect((await booksOf(person)).orders).toEqual([]);
  });

  it('reads numbers as users write them, and keeps an unfinished order while the user looks at a notification', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByRole('tab', { name: 'Commodities', exact: true }));
    await press(page.getByText('XAUUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    const stopLoss = page.getByLabel('Stop loss', { exact: true });
    await press(stopLoss);
    await page.keyboard.type('1,330.50');
    await page.getByLabel('Quantity', { exact: true }).fill('0.02');
    expect(await stopLoss.inputValue()).toBe('1330.50');

    const { clients } = (await steer('state')) as { readonly clients: readonly { readonly id: string; readonly email: string }[] };
    const clientId = clients.find(({ email }) => email === alex.email)?.id;
    await steer('notifications', { clientId, source: 'Broker', content: 'Your demo account', link: '/2001/portfolio' });
    await press(page.getByText('Your demo account'));
    await page.getByText('700001').first().waitFor();
    await page.goBack();
    await page.getByRole('dialog').getByText('500001').waitFor();
    await press(confirm(page));
    await page.getByText(/^Bought 0.02 XAUUSD/).waitFor();
    const [order, ...others] = (await booksOf(person)).orders;
    expect([order?.lots, Number(order?.stopLoss), others]).toEqual(['0.02', 1330.5, []]);
  });

  it('ignores double taps on new layers, and survives the forward button', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    await press(page.getByRole('button', { name: /^Sell/ }));
    await page.getByRole('button', { name: 'Cancel' }).hover({ trial: true });
    const cancel = await page.getByRole('button', { name: 'Cancel' }).boundingBox();
    if (!cancel) throw new Error('The sheet has no way out');
    // The button that opens the sheet lies below the sheet's own button.
    for (let tap = 0; tap < 2; tap++) await touch(page, { x: cancel.x + 20, y: cancel.y + 20 });
    await page.getByRole('dialog').waitFor({ state: 'detached' });

    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(confirm(page));
    await press(page.getByText(/^Bought/));
    await page.getByRole('button', { name: 'Close trade' }).waitFor();
    await page.goBack();
    await press(page.getByRole('button', { name: 'Specification' }));
    await page.getByRole('dialog').waitFor();
    await page.goForward();
    await page.getByRole('button', { name: 'Close trade' }).waitFor();
    expect([new URL(page.url()).pathname.endsWith('/edit'), await page.getByRole('dialog').count()]).toEqual([true, 0]);
  });

  it('reports an order that fills while it is edited or deleted, and shows the trade', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    const placeOrder = async (price: string): Promise<void> => {
      await press(page.getByRole('button', { name: /^Buy/ }));
      await press(page.getByRole('radio', { name: 'Pending' }));
      await page.getByLabel('When price is', { exact: true }).fill(price);
      await press(confirm(page));
    };
    await placeOrder('1.00');
    await press(page.getByText('Order placed'));
    await page.getByRole('button', { name: 'Cancel order' }).waitFor();
    await steer('price/EURUSD', { bid: '0.99' });
    await page.getByText(/^Bought 0.01 EURUSD at/).waitFor();
    await page.getByRole('button', { name: 'Close trade' }).waitFor();

    // Not enough money is left for the trade.
    await steer('accounts/1001', { balance: '1' });
    await press(page.getByText('Trade closed'));
    await page.getByText('Trade overview').waitFor();
    await steer('accounts/1001', { balance: '2500' });
    await page.goBack();
    // The message about the stop-out would cover the button for the orders.
    await press(page.getByRole('button', { name: 'Close', exact: true }));
    await placeOrder('0.9');
    await press(page.getByRole('button', { name: /^Orders 1/ }));
    await press(page.getByRole('button', { name: /^Cancel order/ }));
    await page.getByText('Are you sure you want to delete the order?').waitFor();
    await steer('price/EURUSD', { bid: '0.89' });
    await page.getByText(/^Bought 0.01 EURUSD at/).waitFor();
    // The dialog has closed, and no other one has opened.
    await expect.poll(() => page.locator('dialog[open]').count()).toBe(0);
  });

  it('a link opens its account, and data of different accounts never mix', async () => {
    const { page } = person;
    await signIn(page, { email: 'lena@example.com', password: alex.password });
    await page.goto('/1006/portfolio');
    await typeCode(page, '123456');
    await page.getByText('500006').waitFor();
    await page.locator('[data-symbol="GBPUSD"]').waitFor();
    await press(page.getByRole('button', { name: /500006/ }));
    await press(page.getByRole('radio', { name: /500004/ }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.waitForURL('/1004/portfolio');
    await page.getByText('No trades found for the selected account.').waitFor();
    expect(await page.locator('[data-symbol]').count()).toBe(0);
  });

  it('figures match those of the broker after any trade', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(tab(page, 'Profile'));
    await press(page.getByRole('button', { name: 'Show amounts' }));

    let seed = 11;
    const below = (count: number): number => {
      seed = (seed * 16807) % 2147483647;
      return seed % count;
    };
    const symbols = ['EURUSD', 'USDJPY', 'EURGBP', 'GBPCHF'];
    const priced = [...symbols, 'GBPUSD', 'USDCHF'];
    const setMarkets = (open: boolean) => Promise.all(priced.map((name) => steer(`market/${name}`, { open, minutes: 5 })));
    const number = (text: string | null): number => Number((text ?? '').replace('−', '-').replace(/[^\d.-]/g, ''));

    for (let round = 0; round < 8; round++) {
      const before = await booksOf(person);
      const closing = before.orders[below(before.orders.length + 2)];
      if (closing) {
        await openPortfolio(page);
        const card = page.locator(`[data-symbol="${closing.symbol}"]`);
        if ((await card.getByRole('button').first().getAttribute('aria-expanded')) === 'false')
          await press(card.getByRole('button').first());
        await press(card.getByRole('button', { name: `Close trade ${closing.symbol} ` }).first());
        if (Number(closing.lots) > 0.01) await page.getByLabel('Quantities', { exact: true }).fill('0.01');
        await press(page.getByRole('button', { name: 'Confirm' }));
        await page.getByRole('dialog').waitFor({ state: 'detached' });
      } else {
        const symbol = symbols[below(symbols.length)] ?? '';
        await press(tab(page, 'Trading'));
        await press(page.getByRole('button', { name: new RegExp(`^${symbol}`) }));
        await press(page.getByRole('button', { name: below(2) ? /^Buy/ : /^Sell/ }));
        await page.getByLabel('Quantity', { exact: true }).fill(`0.${10 + below(80)}`);
        const [caption, margin] = await page.evaluate(() => [
          /Confirm (Buy|Sell): [\d.,]+/.exec(document.querySelector('dialog')?.textContent ?? '')?.[0] ?? '',
          /Margin: (\S+)/.exec(document.querySelector('dialog')?.textContent ?? '')?.[1] ?? '',
        ]);
        await press(confirm(page));
        await page.getByText(/^(Bought|Sold) /).waitFor();
        const after = await booksOf(person);
        // Price and exchange rate may change between the reading and the trade.
        const isStill = caption?.endsWith(Number(after.orders.at(-1)?.price).toString()) && symbol.includes('USD');
        expect(number(margin ?? '')).toBeCloseTo(Number(after.margin) - Number(before.margin), isStill ? 6 : 0);
      }

      // In closed markets prices do not change, so both sides must match to the cent.
      await setMarkets(false);
      await openPortfolio(page);
      const { orders } = await booksOf(person);
      const texts = async () => ({
        equity: number(await page.getByRole('banner').locator('strong').last().textContent()),
        profit: (await page.locator('[data-symbol] > button b:last-of-type').allTextContents()).reduce(
          (sum, text) => sum + number(text),
          0,
        ),
      });
      if (orders.length > 0) {
        await expect
          .poll(async () => {
            const { equity, profit } = await texts();
            const books = await booksOf(person);
            return [equity - Number(books.equity), profit - (Number(books.equity) - Number(books.balance))].map((each) => each.toFixed(2));
          })
          .toEqual([expect.stringMatching(/^-?0\.00$/), expect.stringMatching(/^-?0\.00$/)]);
      }
      await setMarkets(true);
    }
  });
});
