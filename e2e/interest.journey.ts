import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { usePerson } from './browser';
import { signIn, typeCode } from './steps';

describe('a client whose money earns interest', () => {
  const person = usePerson();

  it('finds the programme, the own figures in it, and its terms', async () => {
    const { page, context, steer } = person;
    await signIn(page);
    await page.getByRole('link', { name: 'Profile' }).click();
    await page.getByRole('button', { name: 'Earn Up to 9% Interest' }).click();
    const main = page.getByRole('main');
    await main.getByText('42.10').waitFor();
    // One more when midnight comes while the journeys run.
    await main.getByText(/^1[56] days passed$/).waitFor();
    await main.getByText('3.5 lots').waitFor();
    expect(await main.locator('[aria-current]').getByRole('heading').textContent()).toBe('Tier 2');
    expect(await accessibilityFaults(page)).toEqual([]);

    const opening = context.waitForEvent('page');
    await main.getByRole('link', { name: 'T&Cs' }).click();
    const terms = await opening;
    await terms.waitForURL('**/site/interest/en/terms');
    await terms.close();

    await steer('faults', { kind: 'http-status', path: 'interest_calculation', status: 500 });
    await page.reload();
    await typeCode(page, '123456');
    await main.getByText('42.10').waitFor();
  });

  it('is not promised anything where the programme is closed', async () => {
    const { page } = person;
    await signIn(page, { email: 'omar@example.com', password: 'Secret123' });
    await page.goto('/interest');
    await typeCode(page, '123456');
    await page.getByRole('button', { name: 'Omar Silva' }).waitFor();
    expect(await page.getByText('Interest').count()).toBe(0);
  });
});
