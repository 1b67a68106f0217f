import type { Locator, Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { drag, press } from './press';
import { signIn } from './steps';

async function openLanguages(page: Page): Promise<void> {
  await page.goto('/start');
  await press(page.getByRole('button', { name: 'English' }));
  await page.getByRole('dialog').waitFor();
}

/** Drags the sheet's title down. */
async function pull(page: Page, distance: number): Promise<void> {
  const title = page.getByRole('dialog').getByRole('heading');
  // A sheet that has just opened takes no touch yet.
  await title.hover({ trial: true });
  const box = await title.boundingBox();
  if (!box) throw new Error('The sheet has no title');
  await drag(page, { x: box.x + 40, y: box.y + 5 }, { x: 0, y: distance });
}

const placeOf = async (control: Locator) => {
  const box = await control.boundingBox();
  if (!box) throw new Error(`Not in sight: ${control}`);
  return { top: Math.round(box.y), end: Math.round(box.y + box.height) };
};

describe('a bottom sheet', () => {
  const person = usePerson();

  it('has its main button neither on the tabs nor on the button that opens it', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByText('EURUSD').first());
    const buy = page.getByRole('button', { name: /^Buy/ });
    for (const [width, height] of [
      [375, 812],
      [375, 553],
      [320, 568],
      [667, 375],
    ] as const) {
      await page.setViewportSize({ width, height });
      await buy.hover({ trial: true });
      const { top } = await placeOf(buy);
      await press(buy);
      const confirm = page.getByRole('button', { name: /^Confirm Buy/ });
      await confirm.hover({ trial: true });
      // The sides of both buttons may touch: people press the middle.
      expect((await placeOf(confirm)).end, `at ${width} x ${height}`).toBeLessThan(top + 15);
      await page.keyboard.press('Escape');
      await page.getByRole('dialog').waitFor({ state: 'detached' });
    }
  });

  it('scrolls by a wheel beside the column', async () => {
    const { page } = person;
    await page.setViewportSize({ width: 1280, height: 480 });
    await openLanguages(page);
    const languages = page.getByRole('listbox');
    await languages.hover({ trial: true });
    const { top } = await placeOf(languages);
    await page.mouse.move(100, 300);
    await page.mouse.wheel(0, 60);
    await expect.poll(async () => (await placeOf(languages)).top).toBe(top - 60);
  });

  it('traps the focus and restores it', async () => {
    const { page } = person;
    await openLanguages(page);
    const places = new Set<boolean>();
    for (let press = 0; press < 6; press++) {
      await page.keyboard.press('Tab');
      places.add(await page.evaluate(() => document.activeElement === document.body || document.activeElement?.closest('dialog') !== null));
    }
    expect([...places]).toEqual([true]);

    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    expect(await page.evaluate(() => document.activeElement?.textContent)).toBe('English');
  });

  it('closes by the back button without leaving the page', async () => {
    const { page } = person;
    await openLanguages(page);
    await page.evaluate(() => history.back());
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    expect(new URL(page.url()).pathname).toBe('/start');
    await press(page.getByRole('button', { name: 'Sign in' }));
    await page.waitForURL('**/login*');
  });

  it('can be dragged: a short drag returns, a long one closes', async () => {
    const { page } = person;
    await openLanguages(page);
    await pull(page, 25);
    expect(await page.getByRole('dialog').count()).toBe(1);
    // A mouse sends a click to the handle when it lets go.
    const handle = page.getByRole('dialog').getByRole('button', { name: 'Close' });
    await handle.dragTo(handle, { targetPosition: { x: 44, y: 22 } });
    await pull(page, 400);
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  });
});
