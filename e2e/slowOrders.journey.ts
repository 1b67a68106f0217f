import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { press } from './press';
import { alex, signIn, typeCode } from './steps';

/** Milliseconds after which the broker executes the order: enough for a reload on a busy machine. */
const slowness = 20_000;

const confirm = (page: Page) => page.getByRole('button', { name: /^Confirm Buy/ });

async function tradesOf({ steer }: Person): Promise<number> {
  const { orders } = (await steer('state')) as { orders: readonly { accountId: string }[] };
  return orders.filter(({ accountId }) => accountId === alex.accountId).length;
}

/** Places an order with a slow broker, and reloads the page before its answer. */
async function reloadDuringOrder({ page, steer }: Person, answer: object): Promise<void> {
  await signIn(page);
  await press(page.getByText('EURUSD').first());
  await press(page.getByRole('button', { name: /^Buy/ }));
  await steer('faults', { ...answer, target: 'PlaceOrder', times: 1 });
  await steer('faults', { kind: 'order-late', ms: slowness, times: 1 });
  await press(confirm(page));
  await expect.poll(() => steer('faults'), { message: 'the broker has the order' }).toEqual([]);
}

describe('a slow order', () => {
  const person = usePerson();

  it('is not placed twice by a user who reloads the page and orders again', async () => {
    const { page } = person;
    await reloadDuringOrder(person, { kind: 'hub-delay', ms: slowness });
    await page.reload();
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: /^Buy/ }));
    await page.getByText('Buy EURUSD is still being processed. Please wait and do not repeat it.').waitFor();
    expect(await confirm(page).isEnabled()).toBe(false);

    await page.getByText(/^Bought 0.01 EURUSD/).waitFor();
    expect(await tradesOf(person)).toBe(1);
    await press(confirm(page));
    await expect.poll(() => tradesOf(person)).toBe(2);
  });

  it('is not denied, and reported when it is executed after all', async () => {
    const { page } = person;
    await reloadDuringOrder(person, { kind: 'hub-lost-reply' });
    // The app gives up after 30 seconds.
    await page.clock.setSystemTime((await page.evaluate(() => Date.now())) + 31_000);
    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('The broker has not confirmed your request. Please check your portfolio before you repeat it.').waitFor();
    await page.getByText(/^Bought 0.01 EURUSD/).waitFor();
    expect(await tradesOf(person)).toBe(1);
  });
});
