import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { photo } from './photo';
import { signIn } from './steps';

const omar = { email: 'omar@example.com', password: 'Secret123' };

/** The client's page of their profile, by the way that a person goes. */
async function openProfile(page: Page, name: string): Promise<void> {
  await page.getByRole('link', { name: 'Profile' }).click();
  await page.getByRole('button', { name }).click();
  await page.getByRole('heading', { name: 'Profile details' }).waitFor();
}

async function choosePicture(page: Page, slot: string, picture: Awaited<ReturnType<typeof photo>>): Promise<void> {
  await page.getByRole('button', { name: slot, exact: true }).click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Upload from Gallery' }).click();
  await (await chooser).setFiles(picture);
  await page.getByRole('button', { name: `Delete: ${slot}` }).waitFor();
}

describe('a client who has to prove something', () => {
  const person = usePerson();
  const clientOf = async ({ email }: { email: string }) => {
    const { clients } = (await person.steer('state')) as { clients: Record<string, unknown>[] };
    return clients.find((client) => client.email === email);
  };

  it('opens a live account and sends documents, although an upload breaks off', async () => {
    const { page, steer } = person;
    await steer('clients/33333333-3333-4333-8333-333333333333', { isSigned: false });
    await signIn(page, omar);
    await openProfile(page, 'Omar Silva');
    await page.getByRole('button', { name: 'Verify account' }).click();
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.getByRole('button', { name: 'Create' }).first().click();

    await page.getByRole('button', { name: 'Passport' }).click();
    const worker = page.waitForEvent('worker');
    await choosePicture(page, 'first page', await photo(page, { width: 4000, height: 3000, isTurned: true }));
    // The page itself never touches twelve million points.
    await worker;
    const size = await page.getByRole('button', { name: 'first page', exact: true }).locator('img').evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight]);
    expect(size).toEqual([1875, 2500]);
    await choosePicture(page, 'address page', await photo(page));
    await page.getByRole('button', { name: 'Continue' }).click();
    await page.getByLabel('First name').fill('Omar');
    await page.getByLabel('Last name').fill('Silva');
    await page.getByLabel('Document number').fill('A1234567');
    await page.getByText('Document does not expire').click();
    await steer('faults', { kind: 'http-cut', method: 'POST', path: 'personal/v1/documents', times: 1 });
    await page.getByRole('button', { name: 'Confirm' }).click();
    await page.getByRole('alert').waitFor();
    await page.getByRole('button', { name: 'Confirm' }).click();

    await page.getByRole('button', { name: 'Utility bill' }).click();
    await choosePicture(page, 'Utility bill', await photo(page));
    await page.getByRole('button', { name: 'Continue' }).click();
    await page.getByRole('heading', { name: 'We are reviewing your documents' }).waitFor();
    await page.getByRole('button', { name: 'Submit' }).click();
    await page.getByRole('heading', { name: 'Profile details' }).waitFor();
    await expect.poll(async () => (await clientOf(omar))?.statusNumber).toBe(2);
  });

  it('is turned down by the identity check, and finds the way to another try', async () => {
    const { page, steer } = person;
    await steer('clients/33333333-3333-4333-8333-333333333333', { inspectionType: 1 });
    await signIn(page, omar);
    await openProfile(page, 'Omar Silva');
    for (const [answer, status] of [
      ['Not passed', 'Rejected'],
      ['Passed', 'Pending'],
    ] as const) {
      await page.getByRole('button', { name: 'Verify account' }).click();
      await page.getByRole('button', { name: answer, exact: true }).click();
      await page.getByText(status, { exact: true }).waitFor();
    }
  });

  it('shows a bank card, with the bank that it belongs to', async () => {
    const { page, steer } = person;
    await steer('clients/11111111-1111-4111-8111-111111111111', { bankCardStatus: 0 });
    await signIn(page);
    ...
  });
});
