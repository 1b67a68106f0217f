import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

interface Books {
  readonly accounts: readonly { readonly number: string; readonly balance: string }[];
  readonly clients: readonly { readonly email: string; readonly wallet: string }[];
  readonly movements: readonly { readonly id: string; readonly status: number; readonly accountAmount: string }[];
}

const lena = { email: 'lena@example.com', password: 'Secret123' };
const dollars = '500004';
const cents = '500007';
type Account = typeof dollars | typeof cents;
type Purse = Account | 'wallet';
type Fault = Readonly<Record<string, string | number>>;

const seed = Number(process.env.SEED ?? 1237);
const rounds = Number(process.env.ROUNDS ?? 9);

let state = 1;
/** Pseudo-random numbers from 0 to 1. */
function next(): number {
  state = (state * 48_271) % 2_147_483_647;
  return state / 2_147_483_647;
}
/** Every round has its own numbers, however often the one before had to confirm. */
function startRound(round: number): void {
  state = 1 + ((seed * 65_537 + round * 257) % 2_147_483_646);
  for (let skipped = 0; skipped < 3; skipped++) next();
}
const oneOf = <T>(...choices: readonly [T, ...T[]]): T => choices[Math.floor(next() * choices.length)] ?? choices[0];

const payments = { method: 'POST', path: '/api/payments/' } as const;
/** Failures between the app and the broker during a payment. */
const lostAnswer = { kind: 'http-lost-reply', ...payments, times: 1 } as const;
const refusal = (status: number) => ({ kind: 'http-status', ...payments, status, times: 1 }) as const;
const faults = {
  none: [],
  'a lost answer': [lostAnswer],
  // The newest one comes first.
  'a broker that breaks after a lost answer': [refusal(500), lostAnswer],
  'no answer': [{ kind: 'http-hang', ...payments, times: 1 }],
  'a late broker behind a gateway': [{ kind: 'http-gateway', ...payments, status: 504, ms: 1500, times: 1 }],
  'a gateway whose errors look like those of the broker': [
    { kind: 'http-gateway', ...payments, status: 503, ms: 0, body: '{"status":503,"message":"Unavailable","traceId":"00-1"}', times: 1 },
  ],
  'a broken broker': [refusal(500)],
  'too many requests': [refusal(429)],
  'an unreadable answer': [{ kind: 'http-body', ...payments, body: '{}', times: 1 }],
  'an unreadable answer to a payment that was executed': [{ kind: 'http-gateway', ...payments, status: 200, ms: 0, body: '{}', times: 1 }],
  'a slow history': [{ kind: 'http-delay', path: 'transactions-history', ms: 1500 }],
} as const satisfies Readonly<Record<string, readonly Fault[]>>;
type FaultName = keyof typeof faults;
const unclear = 'an unreadable answer to a payment that was executed';
/** After an unclear payment, only a retry in the same form tells whether it was executed. Equal payments have a test of their own. */
const faultNames = (Object.keys(faults) as FaultName[]).filter((name) => name !== unclear);
/** Each payment has another fault than the ones before, so that few play all of them. */
const faultOf = (payment: number): FaultName => faultNames[(seed + payment) % faultNames.length] ?? 'none';

/** What users do after "Confirm" while there is no response. */
type Habit = 'wait' | 'leave' | 'reload';

/** Amounts in hundredths, so that sums are exact. */
async function readBooks({ steer }: Person) {
  const { accounts, clients, movements } = (await steer('state')) as Books;
  const hundredths = (amount: string | undefined): number => Math.round(Number(amount) * 100);
  const balanceOf = (wanted: string) => hundredths(accounts.find(({ number }) => number === wanted)?.balance);
  return {
    [dollars]: balanceOf(dollars),
    [cents]: balanceOf(cents),
    wallet: hundredths(clients.find(({ email }) => email === lena.email)?.wallet),
    // A payment page that was closed leaves a deposit behind that nobody pays.
    records: movements.filter(({ status }) => status !== unpaid).length,
  };
}

const unpaid = 0;

const inPurse = (purse: Purse, usd: number): number => Math.round(usd * (purse === cents ? 10_000 : 100));

function shown(purse: Purse, hundredths: number): string {
  const digits = hundredths % 100 === 0 ? 0 : 2;
  const amount = (hundredths / 100).toLocaleString('en-GB', { minimumFractionDigits: digits, maximumFractionDigits: digits });
  return `${purse === cents ? '¢' : '$'}${amount}`;
}

async function choose(page: Page, number: string): Promise<void> {
  const row = page.getByRole('button', { name: /Account 50000\d/ }).first();
  if ((await row.textContent())?.includes(number)) return;
  await press(row);
  await press(page.getByRole('radio', { name: new RegExp(number) }));
  await press(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }));
  await page.getByRole('button', { name: new RegExp(`Account ${number}`) }).waitFor();
}

interface Confirmation {
  readonly fault: FaultName;
  readonly habit: Habit;
  /** What the page says that follows the form. */
  readonly receipt: string;
}

/** Also said by gateways that do not know whether the broker has paid. The next confirmation tells. */
const down = 'Service currently unavailable';

interface Withdrawal {
  readonly usd: number;
  /** The amount that the other tab confirms at the same time. */
  readonly other: number;
}

/** What the tabs say about a withdrawal: `own` is the text of the one that has confirmed it, `all` that of both. */
function isSaidToBeAccepted({ usd, other }: Withdrawal, own: string, all: string): boolean | undefined {
  const name = `Withdrawal of ${usd} USD to Bank: `;
  if (all.includes(`${name}accepted`) || (own.includes('Withdraw overview') && own.includes(`−${usd} USD`))) return true;
  // It was refused, or had to wait for that of the other tab.
  return own.includes(`Withdrawal of ${other} `) || all.includes(name) ? false : undefined;
}

/** Fills in the next withdrawal, wherever the last one has led. */
async function fillWithdrawal(tab: Page, usd: number): Promise<void> {
  await tab.bringToFront();
  const amount = tab.getByLabel('Withdraw amount');
  const destination = tab.getByRole('button', { name: /First Bank/ });
  const close = tab.locator('footer').getByRole('button', { name: 'Close' });
  await amount.or(destination).or(close).first().waitFor();
  if (await close.isVisible()) await close.press('Enter');
  if (!(await amount.isVisible())) await press(destination);
  await amount.fill(String(usd));
  await tab.getByRole('button', { name: 'Confirm', exact: true, disabled: false }).waitFor();
}

/** Goes back to the list of accounts, page by page. */
async function goHome(page: Page): Promise<void> {
  for (let url = page.url(); !url.endsWith('/trading-accounts'); url = page.url()) {
    // By key: a tap right after the last one would be ignored as a double tap.
    await page
      .locator('#root')
      .getByRole('button', { name: /^(Close|Back)$/ })
      .first()
      .press('Enter');
    // The previous page may have handled the key: press it again.
    await page.waitForURL(({ href }) => href !== url, { timeout: 2000 }).catch(() => undefined);
  }
}

describe('random money movements', () => {
  const person = usePerson();

  /** Resolves when the request was sent and its response is missing. */
  const isUnanswered = () => expect.poll(() => person.steer('faults')).toEqual([]);

  /** Taps once or more often until the payment is accepted. If the page says that it was not carried out, no money may have moved. */
  async function confirm({ fault, habit, receipt }: Confirmation): Promise<void> {
    const { page, steer } = person;
    const button = page.getByRole('button', { name: 'Confirm', exact: true });
    const before = await readBooks(person);
    for (const each of faults[fault]) await steer('faults', each);
    const tap = () => press(button, { times: oneOf(1, 2, 3), hold: oneOf(30, 80, 140) });
    await tap();
    if (habit === 'wait') {
      // The form closes only after a success.
      const isAccepted = () => !page.url().includes('/new');
      // A gateway has said that the broker was down, but it has paid, and too little is left to ask again.
      const isSpent = () => page.getByText('The maximum amount you can').isVisible();
      const isOpen = () => button.isEnabled({ timeout: 500 }).catch(() => false);
      for (;;) {
        await page.getByText(receipt).or(page.getByRole('alert')).first().waitFor();
        // The second half of a double tap may have confirmed it again.
        const isRefused = async () =>
          (await isOpen()) && ((await page.getByText(down).isVisible()) || isDeepStrictEqual(await readBooks(person), before));
        await expect.poll(async () => isAccepted() || (await isSpent()) || (await isRefused())).toBe(true);
        if (isAccepted() || (await isSpent())) return;
        await tap();
      }
    }
    await isUnanswered();
    if (habit === 'leave') await page.getByRole('button', { name: 'Back' }).first().press('Enter');
    else {
      await page.reload();
      await typeCode(page, '123456');
    }
    await page.getByText(/: accepted$/).waitFor();
  }

  /** Pays on the payment page, closes it first, or gets the bank's approval only after it was closed or reloaded. */
  async function pay(habit: 'pay' | 'close' | 'close, approved late' | 'reload, approved late'): Promise<void> {
    const { page, steer } = person;
    const button = page.getByRole('button', { name: 'Confirm', exact: true });
    await press(button, { times: oneOf(1, 2, 3), hold: oneOf(30, 80, 140) });
    const service = page.frameLocator('iframe').getByRole('button', { name: 'Pay', exact: true });
    await service.waitFor();
    const { movements } = (await steer('state')) as Books;
    if (habit.startsWith('close')) await press(page.getByRole('banner').last().getByRole('button', { name: 'Close' }));
    if (habit.startsWith('reload')) {
      await page.reload();
      await typeCode(page, '123456');
    }
    if (habit.endsWith('late')) await steer(`movements/${movements[0]?.id}`, { status: 2 });
    // By key: a tap right after the last one would count as a double tap.
    if (habit === 'close') await page.getByRole('button', { name: 'Confirm', exact: true, disabled: false }).press('Enter');
    if (!habit.endsWith('late')) await press(service);
    await page.getByText('Deposit completed').waitFor();
  }

  it('the broker executes each confirmed deposit, withdrawal and transfer exactly once', async () => {
    const { page, steer } = person;
    await signIn(page, lena);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await press(page.getByRole('button', { name: 'Show amounts' }));
    const expected = await readBooks(person);

    for (let round = 0; round < rounds; round++) {
      startRound(round);
      // Push messages cover the page for a while; let taps pass through them instead of waiting.
      await page.addStyleTag({ content: 'div[popover] * { pointer-events: none !important }' });
      const kind = (['Deposit', 'Withdraw', 'Transfer'] as const)[round % 3] ?? 'Deposit';
      // Transfers between accounts are in whole units only.
      const usd = 10 + Math.floor(next() * 15) + (kind === 'Transfer' ? 0 : oneOf(0, 0.1, 0.37, 0.99));
      const isEnough = kind === 'Deposit' || expected[cents] >= inPurse(cents, usd);
      const account = isEnough ? oneOf<Account>(dollars, cents) : dollars;
      // Two of three rounds are payments.
      const fault = faultOf(Math.floor((round * 2) / 3));
      // Only a late answer leaves the time for anything else. For one that never comes, the app would wait ten seconds.
      const isLate = fault === 'a late broker behind a gateway';
      const habit = isLate ? oneOf<Habit>('wait', 'leave', 'reload') : fault === 'no answer' ? 'reload' : 'wait';
      await press(page.getByRole('button', { name: kind, exact: true }).first());

      if (kind === 'Deposit') {
        await choose(page, account);
        await press(page.getByRole('tab', { name: 'Other' }));
        await press(page.getByRole('button', { name: /^Voucher/ }).first());
        await page.getByLabel('Deposit amount').fill(String(usd));
        await pay(oneOf('pay', 'close', 'close, approved late', 'reload, approved late'));
        expected[account] += inPurse(account, usd);
        expected.records += 1;
      } else if (kind === 'Withdraw') {
        await choose(page, account);
        await press(page.getByRole('button', { name: /First Bank/ }));
        await page.getByLabel('Withdraw amount').fill(String(inPurse(account, usd) / 100));
        await page.getByText('You withdraw:', { exact: true }).waitFor();
        await confirm({ fault, habit, receipt: 'Withdraw overview' });
        expected[account] -= inPurse(account, usd);
        expected.records += 1;
      } else {
        const from: Purse = expected.wallet >= 3000 ? oneOf<Purse>('wallet', account) : account;
        const to = from === dollars ? cents : dollars;
        if (from === 'wallet') await press(page.getByRole('radio', { name: 'From e-Wallet' }));
        else await choose(page, from);
        await press(page.getByRole('button', { name: 'My account' }));
        await page.getByLabel('Transfer amount').fill(String(inPurse(from, usd) / 100));
        await confirm({ fault, habit, receipt: from === 'wallet' ? 'Transfer completed:' : 'Transfer overview' });
        expected[from] -= inPurse(from, usd);
        expected[to] += inPurse(to, usd);
        expected.records += from === 'wallet' ? 1 : 2;
      }

      const told = `round ${round} of seed ${seed}: ${kind} ${usd} USD, ${account}, ${fault}, ${habit}`;
      await expect.poll(() => readBooks(person), { message: told }).toEqual(expected);
      await steer('faults', undefined, 'DELETE');
      await goHome(page);
      for (const purse of [dollars, cents, 'wallet'] as const) {
        const place = purse === 'wallet' ? page.getByRole('button', { name: /^E-wallet/ }) : page.locator('li').filter({ hasText: purse });
        await place.getByText(shown(purse, expected[purse]), { exact: true }).first().waitFor();
      }
    }
  });

  it('says of each of many equal payments whether it has moved money', async () => {
    const { page, steer } = person;
    const equal: readonly FaultName[] = [
      'none',
      'an unreadable answer',
      unclear,
      'a gateway whose errors look like those of the broker',
      'a broken broker',
    ];
    const countPayments = async () =>
      ((await steer('state')) as Books).movements.filter(({ accountAmount }) => accountAmount === '-12.00').length;
    await signIn(page, lena);
    await press(page.getByRole('link', { name: 'Profile', exact: true }));
    await press(page.getByRole('button', { name: 'Withdraw', exact: true }));
    await choose(page, dollars);

    for (let round = 0; round < rounds; round++) {
      startRound(round);
      const before = await countPayments();
      const steps: string[] = [];
      /** What the page says about the payments of this form, and how many it may have made then. */
      const claims = [
        [page.getByText('Withdraw overview'), [1]],
        [page.getByText('Nothing was sent now'), [0]],
        [page.getByText('has not confirmed it'), [0, 1]],
        [page.getByText(down), [0, 1]],
      ] as const;
      const readClaim = async () => {
        for (const [text, payments] of claims) if (await text.isVisible()) return { text: String(text), payments };
        return undefined;
      };
      const confirm = page.getByRole('button', { name: 'Confirm', exact: true });
      do {
        // The form is empty after a payment that was accepted before.
        await fillWithdrawal(page, 12);
        const fault = oneOf(...(equal as readonly [FaultName]));
        for (const each of faults[fault]) await steer('faults', each);
        await confirm.press('Enter');
        await expect.poll(async () => !page.url().includes('/new') || (await confirm.getAttribute('aria-busy')) !== 'true').toBe(true);
        await expect.poll(readClaim).toBeDefined();
        const claim = await readClaim();
        steps.push(`${fault}: ${claim?.text}`);
        const message = `round ${round} of seed ${seed}: ${steps}`;
        expect(claim?.payments, message).toContain((await countPayments()) - before);
        await steer('faults', undefined, 'DELETE');
        // Some users leave an unclear payment and open a new form.
      } while (page.url().includes('/new') && next() < 0.6);
      if (page.url().includes('/new')) {
        await page.getByRole('button', { name: 'Back' }).first().press('Enter');
        await page.getByLabel('Withdraw amount').waitFor({ state: 'detached' });
      }
    }
  });

  it('two tabs pay exactly what they say, whichever confirms first', async () => {
    const { page, openTab, steer } = person;
    await signIn(page, lena);
    const tabs = [page, await openTab()] as const;
    for (const tab of tabs) {
      await tab.bringToFront();
      await tab.goto('/trading-accounts/1004/withdraws');
      await typeCode(tab, '123456');
    }
    const paid = async () => {
      const { movements } = (await steer('state')) as Books;
      return movements.filter(({ id }) => Number(id.slice(3)) > 100).map(({ accountAmount }) => -Number(accountAmount));
    };
    const expected: number[] = [];

    for (let round = 0; round < (rounds * 2) / 3; round++) {
      startRound(round);
      const amounts = [11 + 2 * round, 12 + 2 * round] as const;
      for (const i of [0, 1] as const) await fillWithdrawal(tabs[i], amounts[i]);
      const fault = faultOf(round + 3);
      for (const each of faults[fault]) await steer('faults', each);
      // By key: taps wait for the next frame, which takes long in the tab behind.
      const confirmIn = (tab: Page) => tab.getByRole('button', { name: 'Confirm', exact: true }).press('Enter');
      const [first, second] = oneOf(tabs, [tabs[1], tabs[0]] as const);
      await Promise.all([confirmIn(first), confirmIn(second)]);
      if (fault === 'no answer') {
        await isUnanswered();
        await first.bringToFront();
        await first.reload();
        await typeCode(first, '123456');
      }

      const texts: [string, string] = ['', ''];
      const difference = async () => {
        for (const i of [0, 1] as const) texts[i] += await tabs[i].locator('body').innerText();
        const isBusy = await Promise.all(tabs.map((tab) => tab.locator('button[aria-busy=true]').isVisible()));
        const said = ([0, 1] as const).map((i) =>
          isBusy[i] ? undefined : isSaidToBeAccepted({ usd: amounts[i], other: amounts[1 - i] ?? 0 }, texts[i], texts.join()),
        );
        for (const i of [0, 1] as const) {
          if (isBusy[i] || said[i] || !texts[i].includes(down)) continue;
          said[i] = undefined;
          await confirmIn(tabs[i]);
        }
        const wanted = [...expected, ...amounts.filter((_, i) => said[i])].sort();
        return said.includes(undefined) || !isDeepStrictEqual((await paid()).sort(), wanted)
          ? { said, wanted, paid: await paid() }
          : undefined;
      };
      await expect.poll(difference, { message: `round ${round} of seed ${seed}: ${amounts}, ${fault}` }).toBeUndefined();
      expected.splice(0, Infinity, ...(await paid()));
      await steer('faults', undefined, 'DELETE');
    }
  });
});
