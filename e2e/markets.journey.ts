import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { drag, press } from './press';
import { alex, signIn, typeCode } from './steps';

const lena = { email: 'lena@example.com', password: alex.password };

const row = (page: Page, name: string) => page.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) });

const names = (page: Page) => page.getByRole('main').locator('li strong').allTextContents();

async function swipe(page: Page, name: string): Promise<void> {
  const box = await row(page, name).boundingBox();
  if (!box) throw new Error(`${name} is not there`);
  const finger = await page.context().newCDPSession(page);
  await finger.send('Input.synthesizeScrollGesture', {
    x: box.x + box.width - 40,
    y: box.y + 20,
    xDistance: -200,
    gestureSourceType: 'touch',
  });
}

async function choose(page: Page, number: string): Promise<void> {
  await press(page.getByRole('banner').getByRole('button').first());
  await press(page.getByRole('radio', { name: new RegExp(number) }));
}

describe('the markets page', () => {
  const person = usePerson();

  it('browses the categories and changes favourites, by star and by swipe', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(page.getByRole('tab', { name: 'Indices' }));
    await row(page, 'US500').waitFor();
    expect(await row(page, 'EURUSD').count()).toBe(0);
    await press(page.getByRole('tab', { name: 'Favorites' }));
    await page.getByText('Please add symbols to list of favorites first').waitFor();

    await press(page.getByRole('tab', { name: 'FOREX' }));
    await press(row(page, 'USDJPY').getByText('USDJPY', { exact: true }));
    await page.getByRole('heading', { name: 'USDJPY' }).waitFor();
    await press(page.getByRole('button', { name: 'Favorites' }));
    await page.getByRole('button', { name: 'Favorites', pressed: true }).waitFor();
    await page.goBack();
    await swipe(page, 'GBPUSD');
    await press(row(page, 'GBPUSD').getByRole('button', { name: 'Favorites' }));
    await press(page.getByRole('tab', { name: 'Favorites' }));
    await expect.poll(() => names(page)).toEqual(['GBPUSD', 'USDJPY']);

    await steer('faults', { kind: 'http-status', method: 'POST', path: 'trading-accounts/v1/trading-accounts', status: 500 });
    await swipe(page, 'USDJPY');
    await press(row(page, 'USDJPY').getByRole('button', { name: 'Favorites' }));
    await page.getByText('An error occurred while deleting USDJPY from Favorites watchlist.').waitFor();
    expect(await names(page)).toEqual(['GBPUSD', 'USDJPY']);

    await page.reload();
    await typeCode(page, '123456');
    await expect.poll(() => names(page)).toEqual(['GBPUSD', 'USDJPY']);
  });

  it('moves nothing when trades appear, and opens them from the row', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(row(page, 'EURUSD').getByText('EURUSD', { exact: true }));
    const period = page.getByRole('button', { name: '15m', exact: true });
    await period.waitFor();
    const placeOfPeriod = await period.boundingBox();
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await page.getByText('Trades 1').waitFor();
    expect(await period.boundingBox()).toEqual(placeOfPeriod);

    await steer('faults', { kind: 'hub-delay', ms: 300 });
    await page.goto('/1001/markets');
    await typeCode(page, '123456');
    const below = row(page, 'GBPUSD');
    await below.waitFor();
    const place = await below.boundingBox();
    const trades = page.getByRole('button', { name: /^Trades EURUSD: 1/ });
    await trades.waitFor();
    expect(await below.boundingBox()).toEqual(place);
    await press(trades);
    await page.getByRole('button', { name: /^Close trade/ }).waitFor();
  });

  it('never shows money of one account under another', async () => {
    const { page } = person;
    await signIn(page, lena);
    await press(page.getByRole('link', { name: 'Profile' }));
    await press(page.getByRole('button', { name: 'Show amounts' }));
    await press(page.getByRole('link', { name: 'Trading' }));
    const banner = page.getByRole('banner');
    await expect.poll(() => banner.innerText()).toMatch(/500004\s+\$800/);
    await page.evaluate(() => {
      const seen = new Set<string>();
      Object.assign(window, { seen });
      const look = () => seen.add(document.querySelector('header > button')?.textContent ?? '');
      new MutationObserver(look).observe(document.body, { subtree: true, childList: true, characterData: true });
    });

    const main = await page.getByRole('main').elementHandle();
    await choose(page, '500007');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await expect.poll(() => banner.innerText()).toMatch(/500007\s+¢5,000/);
    await row(page, 'EURUSD').waitFor();
    await choose(page, '500004');
    const known = await page.getByRole('button', { name: 'Confirm' }).evaluate(async (button: HTMLElement) => {
      button.click();
      await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      return [document.querySelector('header > button')?.textContent, document.querySelectorAll('main li').length] as const;
    });
    expect(known).toEqual([expect.stringMatching(/500004\$800$/), 23]);

    const seen = await page.evaluate(() => [...(window as unknown as { seen: Set<string> }).seen]);
    expect(seen.filter((text) => !/500004\$|500007¢/.test(text))).toEqual([]);
    expect(seen.length).toBeGreaterThan(1);
    expect(await main?.evaluate((element) => element.isConnected), 'the page was not rendered anew').toBe(true);
  });

  it('hides all amounts until the eye is pressed', async () => {
    const { page } = person;
    await signIn(page, lena);
    await choose(page, '500006');
    await press(page.getByRole('button', { name: 'Confirm' }));
    const amounts = async () => (await page.locator('body').innerText()).match(/[$¢][\d,.]+/g) ?? [];
    await page.getByText('Trading account is read-only').waitFor();
    await row(page, 'GBPUSD')
      .getByText(/^[+−]?\$\*{4}$/)
      .waitFor();
    expect(await amounts()).toEqual([]);
    await press(page.getByRole('link', { name: 'Profile' }));
    const eye = page.getByRole('button', { name: 'Show amounts' });
    await eye.waitFor();
    expect(await amounts()).toEqual([]);
    await press(eye);
    // Live accounts only, and 5,000 cents are 50.
    expect(await amounts()).toContain('$1,420');
  });

  it('reports rejected price subscriptions and recovers when the broker sends them', async () => {
    const { page, steer } = person;
    const refused = [];
    for (const target of ['TrySubscribeQuotes', 'TrySubscribeRates']) refused.push(await steer('faults', { kind: 'hub-refuse', target }));
    await signIn(page);
    const strip = page.getByRole('status').filter({ hasText: 'Live update is not working.' });
    await strip.waitFor();
    await press(row(page, 'EURUSD').getByText('EURUSD', { exact: true }));
    await strip.waitFor();
    expect(await page.getByRole('button', { name: /^Buy/ }).isDisabled()).toBe(true);
    await steer('faults', undefined, 'DELETE');
    await strip.waitFor({ state: 'detached' });
    expect(await page.getByRole('button', { name: /^Buy/ }).isEnabled()).toBe(true);
  });

  it('keeps the last prices offline, and reconnects and refreshes automatically', async () => {
    const { page, steer } = person;
    await signIn(page);
    const prices = () => row(page, 'GBPUSD').innerText();
    const expectLive = async () => {
      const before = await prices();
      await expect.poll(prices).not.toBe(before);
    };
    await expectLive();
    const { id } = (await steer('faults', { kind: 'hub-connect', status: 503 })) as { readonly id: string };
    await steer('hub/drop', {});
    await page.getByText('Live update is not working.').waitFor();
    expect(await prices()).toMatch(/\d\.\d{5}/);
    await steer('market/EURUSD', { open: false, minutes: 5 });
    await steer(`faults/${id}`, undefined, 'DELETE');
    await expectLive();
    await row(page, 'EURUSD')
      .getByText(/^Market closed\. Opens in 0:0\d:\d\d$/)
      .waitFor();

    await press(row(page, 'EURUSD').getByText('EURUSD', { exact: true }));
    await page.getByText('Trading Session Closed').waitFor();
    await steer('market/EURUSD', { open: true, minutes: 5 });
    await page.getByRole('button', { name: /^Buy/ }).waitFor();
    await page.getByText(/^Market closes in/).waitFor();
  });

  it('reaches price, chart controls and trade buttons in landscape, and scrolls the page from the chart', async () => {
    const { page } = person;
    await signIn(page);
    await press(row(page, 'EURUSD').getByText('EURUSD', { exact: true }));
    await page.setViewportSize({ width: 812, height: 375 });
    await press(page.getByRole('button', { name: '15m', exact: true }));
    const buttons = [/^1m$/, /^Indicators$/, /^Full screen$/, /^Sell/, /^Buy/].map((name) => page.getByRole('button', { name }));
    for (const button of buttons) await button.hover({ trial: true });
    expect(await page.getByRole('banner').innerText()).toMatch(/EURUSD.*500001.*\d\.\d{5}/s);

    // A phone so small that the page does not fit.
    await page.setViewportSize({ width: 320, height: 460 });
    const box = await page.getByRole('img', { name: /^EURUSD, 15m/ }).boundingBox();
    await drag(page, { x: 100, y: (box?.y ?? 0) + 100 }, { x: 0, y: -80 });
    const top = () => page.locator('main[data-scroll-restoration-id="page"]').evaluate(({ scrollTop }) => scrollTop);
    await expect.poll(top).toBeGreaterThan(5);
  });
});
