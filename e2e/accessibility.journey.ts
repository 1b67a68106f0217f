import type { CDPSession, Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { usePerson } from './browser';
import { misfits } from './misfits';
import { press, touch } from './press';
import { signIn } from './steps';

type Look = (name: string) => Promise<void>;

const tab = (page: Page, place: number) => press(page.locator('nav a').nth(place));

async function openProfile(page: Page, onTheWay?: () => Promise<void>): Promise<void> {
  await tab(page, 3);
  const profile = page.getByRole('button', { name: 'Alex Morgan' });
  await profile.waitFor();
  await onTheWay?.();
  await press(profile);
  await page.getByRole('switch').first().waitFor();
}

/** Amounts above the limit, so that the longest messages appear. */
async function moveMoney(page: Page, look: Look): Promise<void> {
  const amount = page.locator('input[inputmode=decimal]');
  for (const way of ['withdraws', 'transfers']) {
    await page.evaluate((path) => history.pushState({}, '', path), `/trading-accounts/1001/${way}`);
    await page.locator('main h2 + section button').first().waitFor();
    await look(way);
  }
  await page.goBack();
  await press(page.locator('main h2 + section button').first());
  await amount.fill('999999999');
  await look('withdrawal');
  await page.goBack();
  await page.evaluate(() => history.pushState({}, '', '/trading-accounts/new-transfer'));
  await amount.fill('999999999');
  await look('transfer');
  await page.goBack();
  await page.goBack();
}

/** The pages that users open every day, found by their structure so that the test works in every language. */
async function walk(page: Page, look: Look): Promise<void> {
  const sheet = async (name: string, open: string): Promise<void> => {
    await press(page.locator(open));
    await page.locator('dialog[open]').waitFor();
    await look(name);
    await page.keyboard.press('Escape');
    await page.locator('dialog[open]').waitFor({ state: 'detached' });
  };
  await tab(page, 0);
  await page.getByText('EURUSD').first().waitFor();
  await look('markets');
  await sheet('accounts to choose from', 'header [aria-haspopup=dialog]');
  await press(page.getByText('EURUSD').first());
  await page.locator('canvas').first().waitFor();
  await look('instrument');
  await sheet('order', 'main button:has(span + [dir=ltr]) >> nth=-1');
  await tab(page, 1);
  for (const place of [0, 1, 2]) {
    await press(page.getByRole('tab').nth(place));
    await page.locator('main h2, main p').locator('visible=true').first().waitFor();
    await look(`portfolio ${place}`);
  }
  await openProfile(page, async () => {
    await look('accounts');
    await press(page.locator('section > header button'));
    const movement = page.locator('main h2 ~ * button:has(small)').first();
    await movement.waitFor();
    await look('money history');
    await sheet('month', 'main h2 button >> nth=0');
    await press(movement);
    await page.locator('main ol').waitFor();
    await look('movement');
    await page.goBack();
    await movement.waitFor();
    await page.goBack();
    await moveMoney(page, look);
  });
  await look('profile');
}

/** The texts of all live regions, as the browser gives them to screen readers. */
async function liveTexts(screen: CDPSession): Promise<readonly string[]> {
  const { nodes } = await screen.send('Accessibility.getFullAXTree');
  const byId = new Map(nodes.map((node) => [node.nodeId, node]));
  const textOf = (id: string): string => {
    const node = byId.get(id);
    return node?.role?.value === 'StaticText' ? String(node.name?.value) : (node?.childIds ?? []).map(textOf).join('');
  };
  return nodes.filter(({ role }) => role?.value === 'status' || role?.value === 'alert').map(({ nodeId }) => textOf(nodeId));
}

describe('accessibility on a narrow phone', () => {
  const person = usePerson({ viewport: { width: 320, height: 568 } });

  it('all main pages pass the accessibility check in light and dark mode', async () => {
    const { page } = person;
    const faults: Record<string, readonly string[]> = {};
    const look: Look = async (name) => {
      for (const colorScheme of ['light', 'dark'] as const) {
        await page.emulateMedia({ colorScheme });
        await page.locator(`html[data-theme=${colorScheme}]`).waitFor();
        const found = await accessibilityFaults(page);
        if (found.length > 0) faults[`${name}, ${colorScheme}`] = found;
      }
    };
    await page.goto('/start');
    await page.getByRole('button', { name: 'Sign in' }).waitFor();
    await look('start');
    await press(page.getByRole('button', { name: 'Sign in' }));
    await page.getByLabel('Password', { exact: true }).waitFor();
    await look('login');
    await signIn(page);
    await walk(page, look);
    expect(faults).toEqual({});
  });

  it('focuses the heading of each new page, and restores focus and scroll position on return', async () => {
    const { page } = person;
    const list = page.locator('[data-scroll-restoration-id=markets]');
    const focused = () => page.evaluate(() => `${document.title}: ${document.activeElement?.textContent}`);
    await signIn(page);
    await page.getByText('EURUSD').first().waitFor();
    expect(await focused()).toBe('Trading – QRV: Trading');
    await list.evaluate((element) => element.scrollTo(0, 480));
    // Without `press`, which would scroll automatically.
    await touch(page, { x: 100, y: 330 });
    await page.locator('canvas').first().waitFor();
    const [, symbol = ''] = (await focused()).split(': ');
    expect(await focused()).toBe(`${symbol} – QRV: ${symbol}`);
    await page.goBack();
    await expect.poll(focused).toContain(`: ${symbol}`);
    await tab(page, 1);
    await page.getByRole('tab').first().waitFor();
    await tab(page, 0);
    await expect.poll(() => list.evaluate((element) => element.scrollTop)).toBe(480);
  });

  it('announces the volume of an order, that it is on its way, and whether it was placed', async () => {
    const { page, steer } = person;
    await signIn(page);
    const screen = await page.context().newCDPSession(page);
    const hears = (text: RegExp) => expect.poll(() => liveTexts(screen)).toContainEqual(expect.stringMatching(text));
    const pressKey = (name: string | RegExp) => page.getByRole('button', { name }).first().press('Enter');
    await pressKey(/^EURUSD/);

    await pressKey(/^Buy/);
    await pressKey('Increase: Quantity');
    await hears(/^0\.02$/);
    await steer('faults', { kind: 'hub-delay', target: 'PlaceOrder', ms: 2500, times: 1 });
    await pressKey(/^Confirm Buy/);
    await hears(/^Please wait$/);
    await hears(/^Bought 0\.02 EURUSD at \$\d\.\d+\s+ECN Trading Account · 500001$/);

    await steer('faults', { kind: 'hub-status', target: 'PlaceOrder', status: 7, times: 1 });
    await pressKey(/^Buy/);
    await pressKey(/^Confirm Buy/);
    await hears(/^Place order error: /);
  });

  it('truncates no text in a long-worded language, in RTL, and at 200 % text size', async () => {
    const { page } = person;
    const faults: Record<string, readonly string[]> = {};
    await signIn(page);
    await openProfile(page);
    await press(page.getByRole('button', { name: 'English' }));
    await press(page.getByRole('option', { name: 'Português (Brasileiro)' }));
    await page.locator('dialog[open]').waitFor({ state: 'detached' });
    const looks = [
      { direction: 'rtl', size: '100%' },
      { direction: 'ltr', size: '100%' },
      { direction: 'ltr', size: '200%' },
    ];
    await walk(page, async (name) => {
      for (const { direction, size } of looks) {
        await page.evaluate(
          (look) => {
            document.documentElement.dir = look.direction;
            document.documentElement.style.fontSize = look.size;
          },
          { direction, size },
        );
        const found = await misfits(page, { mayEndInDots: true });
        if (found.length > 0) faults[`${name}, ${direction}, ${size}`] = found;
      }
      await page.evaluate(() => document.documentElement.style.removeProperty('font-size'));
    });
    expect(faults).toEqual({});
  });
});
