import { expect, it } from 'vitest';
import { MemoryTables } from '../../backend/storage/memoryTables';
import { NamedStores } from '../../backend/storage/namedStores';
import { silentLog as log } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import { InterestService } from './interestService';

function open(answer: () => Response, isEnabled = true) {
  const store = new NamedStores(new MemoryTables(), log).open('UserInterestPersistent');
  const configuration = { bool: () => isEnabled, list: () => ['826'] };
  return () => new InterestService({ client: testClient(answer).client, store, configuration, log });
}

it.each([
  [true, 'approved', 826, true],
  [false, 'approved', 826, false],
  [true, 'processing', 826, false],
  [true, 'approved', 840, false],
  [true, 'approved', undefined, false],
] as const)(
  'with the programme on = %s, a user who is %s and lives in %s may take part: %s',
  (isOn, statusNumber, residenceCountryId, may) => {
    expect(open(() => json({}), isOn)().isEligible({ statusNumber, residenceCountryId })).toBe(may);
  },
);

it.each([204, 404])('deletes figures when the broker has none (%s), and keeps them when it fails', async (status) => {
  const broker = { answer: () => json({ total_interest_paid: '42.10', cycle_start_date: 'soon', current_tier: 2 }) };
  const start = open(() => broker.answer());
  await start().figures('u-1').ask();
  broker.answer = () => json({}, { status: 500 });
  const figures = start().figures('u-1');
  await expect(figures.ask()).rejects.toThrow();
  expect(figures.known).toMatchObject({ currentTier: 2, cycleStartDate: undefined });
  expect(figures.known?.totalInterestPaid?.toString()).toBe('42.1');

  broker.answer = () => new Response(status === 204 ? null : '{}', { status });
  await figures.ask();
  expect((await start().figures('u-1').find())?.totalInterestPaid).toBeUndefined();
});
