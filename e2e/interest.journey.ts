import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

describe('the interest programme', () => {
  const person = usePerson();

  it('shows the programme, the figures of the user, and the terms', async () => {
    const { page, context, steer } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Profile' }));
    await press(page.getByRole('button', { name: 'Earn Up to 9% Interest' }));
    const main = page.getByRole('main');
    for (const amount of ['42.10', '2,500', '6.75']) await main.getByText(amount, { exact: true }).waitFor();
    // One more if midnight passes during the test.
    await main.getByText(/^1[56] days passed$/).waitFor();
    await main.getByText('3.5 lots').waitFor();
    expect(await main.locator('[aria-current]').getByRole('heading').textContent()).toBe('Tier 2');
    expect(await accessibilityFaults(page)).toEqual([]);

    const opening = context.waitForEvent('page');
    await press(main.getByRole('link', { name: 'T&Cs' }));
    const terms = await opening;
    await terms.waitForURL('**/site/interest/en/terms');
    await terms.close();

    await steer('faults', { kind: 'http-status', path: 'interest_calculation', status: 500 });
    await page.reload();
    await typeCode(page, '123456');
    await main.getByText('42.10', { exact: true }).waitFor();
  });

  it('shows no offer where the programme is not available', async () => {
    const { page } = person;
    await signIn(page, { email: 'omar@example.com', password: 'Secret123' });
    await page.goto('/interest');
    await typeCode(page, '123456');
    await page.getByRole('button', { name: 'Omar Silva' }).waitFor();
    expect(await page.getByText('Interest').count()).toBe(0);
  });
});
