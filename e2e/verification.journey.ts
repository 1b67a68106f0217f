import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { usePerson } from './browser';
import { photo } from './photo';
import { middleOf, press, touch } from './press';
import { alex, signIn, typeCode } from './steps';

const omar = { email: 'omar@example.com', password: 'Secret123' };

/** Opens the user's profile page through the navigation, like a user. */
async function openProfile(page: Page, name: string): Promise<void> {
  await press(page.getByRole('link', { name: 'Profile' }));
  await press(page.getByRole('button', { name }));
  await page.getByRole('heading', { name: 'Profile details' }).waitFor();
}

async function choosePicture(page: Page, slot: string, picture: Awaited<ReturnType<typeof photo>>): Promise<void> {
  await press(page.getByRole('button', { name: slot, exact: true }));
  const chooser = page.waitForEvent('filechooser');
  await press(page.getByRole('button', { name: 'Upload from Gallery' }));
  await (await chooser).setFiles(picture);
  await page.getByRole('button', { name: `Delete: ${slot}` }).waitFor();
}

describe('verification', () => {
  const person = usePerson();
  /** For a user who has to send documents. */
  const openDocuments = async (): Promise<void> => {
    const { page, steer } = person;
    await steer('clients/33333333-3333-4333-8333-333333333333', { isSigned: false });
    await signIn(page, omar);
    await openProfile(page, 'Omar Silva');
    await press(page.getByRole('button', { name: 'Verify account' }));
    await press(page.getByRole('button', { name: 'Confirm' }));
  };
  const clientOf = async ({ email }: { email: string }) => {
    const { clients } = (await person.steer('state')) as { clients: Record<string, unknown>[] };
    return clients.find((client) => client.email === email);
  };

  it('uploads documents without opening another account, resuming after a failed upload', async () => {
    const { page, steer } = person;
    await openDocuments();

    await press(page.getByRole('button', { name: 'Passport' }));
    const worker = page.waitForEvent('worker');
    await choosePicture(page, 'first page', await photo(page, { width: 4000, height: 3000, isTurned: true }));
    // The page must never process twelve million pixels on its main thread.
    await worker;
    const size = await page
      .getByRole('button', { name: 'first page: Picture added' })
      .locator('img')
      .evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight]);
    expect(size).toEqual([1875, 2500]);
    await choosePicture(page, 'address page', await photo(page));
    const next = page.getByRole('button', { name: 'Continue' });
    await expect.poll(() => next.isEnabled()).toBe(true);
    const place = await middleOf(next);
    await touch(page, place);
    await page.getByLabel('First name').waitFor();
    // An impatient finger is not asked whether to discard the pictures.
    for (const _ of [1, 2]) await touch(page, place);
    expect(await page.getByRole('dialog').count()).toBe(0);
    await page.getByLabel('First name').fill('Omar');
    await page.getByLabel('Last name').fill('Silva');
    // Neither pictures nor input are lost when a notification leads away.
    const clientId = '33333333-3333-4333-8333-333333333333';
    await steer('notifications', { clientId, source: 'Trading', content: 'Stop loss', link: '/1003/portfolio' });
    await press(page.getByRole('button', { name: 'Stop loss' }));
    await page.getByText('No trades found').waitFor();
    await page.goBack();
    await page.getByLabel('Last name').waitFor();
    expect(await page.getByLabel('First name').inputValue()).toBe('Omar');
    await page.getByLabel('Document number').fill('A1234567');
    await press(page.getByLabel('Document does not expire'));
    await steer('faults', { kind: 'http-status', method: 'POST', path: 'personal/v1/documents', status: 500, times: 1 });
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByRole('alert').waitFor();
    await press(page.getByRole('button', { name: 'Confirm' }));

    await press(page.getByRole('button', { name: 'Utility bill' }));
    await choosePicture(page, 'Utility bill', await photo(page));
    await press(page.getByRole('button', { name: 'Continue' }));
    await page.getByRole('heading', { name: 'We are reviewing your documents' }).waitFor();
    await press(page.getByRole('button', { name: 'Submit' }));
    await page.getByRole('heading', { name: 'Profile details' }).waitFor();
    await expect.poll(async () => (await clientOf(omar))?.statusNumber).toBe(2);
    const { accounts } = (await steer('state')) as { accounts: { clientId: string }[] };
    expect(accounts.filter((account) => account.clientId === clientId)).toHaveLength(2);
  });

  it('names another way to photograph a document after the phone has ended the page behind its camera', async () => {
    const { page } = person;
    await openDocuments();
    await press(page.getByRole('button', { name: 'Passport' }));
    await press(page.getByRole('button', { name: /first page/ }));
    const camera = page.waitForEvent('filechooser');
    await press(page.getByRole('button', { name: 'Take a photo' }));
    await camera;
    await page.reload();
    await typeCode(page, '123456');
    await page.getByText('Take the photos with your phone’s camera app first').waitFor();
    await page.getByRole('button', { name: /first page/ }).waitFor();
  });

  it('asks again for documents that have expired', async () => {
    const { page, steer } = person;
    await steer('clients/11111111-1111-4111-8111-111111111111', { expired: 'identity' });
    await signIn(page);
    await openProfile(page, 'Alex Morgan');
    await press(page.getByRole('button', { name: 'Verify account' }));
    // Proves the address, too.
    await press(page.getByRole('button', { name: 'National ID card' }));
    for (const side of ['front side', 'back side']) await choosePicture(page, side, await photo(page));
    await press(page.getByRole('button', { name: 'Continue' }));
    await page.getByLabel('Name', { exact: true }).fill('Alex Morgan');
    await page.getByLabel('Document number').fill('A1234567');
    await press(page.getByLabel('Document does not expire'));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByRole('heading', { name: 'We are reviewing your documents' }).waitFor();
    expect((await clientOf(alex))?.statusNumber).toBeGreaterThan(0);
  });

  it('explains why a withdrawal is refused, and links to the missing step', async () => {
    const { page, context, steer } = person;
    await steer('clients/33333333-3333-4333-8333-333333333333', { inspectionType: 1 });
    await context.grantPermissions(['camera']);
    await signIn(page, omar);
    await page.goto('/trading-accounts/1003/deposits');
    await typeCode(page, '123456');
    await page.getByText('available for verified accounts only').waitFor();
    const verify = page.getByRole('button', { name: 'Verify account' });
    const service = page.frameLocator('iframe');
    const finish = page.getByRole('button', { name: 'Continue' });
    await press(verify);
    await press(service.getByRole('button', { name: 'Not passed' }));
    await press(finish);

    await steer('faults', { kind: 'http-status', path: 'websdk.html', status: 500, times: 1 });
    await press(verify);
    await press(page.getByRole('alert').getByRole('button', { name: 'Please try again' }));
    const passed = service.getByRole('button', { name: 'Passed', exact: true });
    // The frame may use the camera, if there is one.
    const refusal = await passed.evaluate(() => navigator.mediaDevices.getUserMedia({ video: true }).then(() => '', String));
    expect(refusal).not.toContain('NotAllowedError');
    // One press of Back leaves the service.
    await page.goBack();
    await press(verify);
    await passed.waitFor();
    // What a notification opens is not below the service.
    const clientId = '33333333-3333-4333-8333-333333333333';
    await steer('notifications', { clientId, source: 'Trading', content: 'Stop loss', link: '/1003/portfolio' });
    await press(page.getByRole('button', { name: 'Stop loss' }));
    await page.waitForURL(/portfolio/);
    await page.locator('iframe').waitFor({ state: 'detached' });
    await page.goBack();
    await press(verify);
    await steer('faults', { kind: 'http-status', path: 'websdk/checks', status: 404, times: 1 });
    // The token has expired meanwhile.
    await press(passed);
    await press(finish);
    await page.getByRole('button', { name: /Visa.*\$10/ }).waitFor();
  });

  it('verifies a bank card and its bank', async () => {
    const { page, steer } = person;
    await steer('clients/11111111-1111-4111-8111-111111111111', { bankCardStatus: 0 });
    await signIn(page);
    // A deposit that needs it leads there.
    await page.goto('/trading-accounts/1001/deposits/3/new');
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: '$200', exact: true }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await press(page.getByRole('button', { name: 'Add payment details' }));
    for (const side of ['front side', 'back side']) await choosePicture(page, side, await photo(page));
    await press(page.getByRole('button', { name: 'Continue' }));
    await page.getByLabel('Bank name').fill('First Bank');
    await page.getByLabel('Bank account number').fill('GB33BUKB');
    await page.getByLabel('BIC/SWIFT code').fill('FIRSTGB2');
    // Leaving asks for confirmation before pictures are lost.
    await press(page.getByRole('button', { name: 'Fill in later' }));
    await press(page.getByRole('button', { name: 'Cancel' }));
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByLabel('Enter bank address').fill('1 Example Street');
    // Back leads through the form's steps, not out of it.
    await page.goBack();
    expect(await page.getByLabel('Bank name').inputValue()).toBe('First Bank');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByLabel('Enter city').fill('London');
    await press(page.getByRole('button', { name: 'Confirm' }));
    await page.getByRole('heading', { name: 'We are reviewing your documents' }).waitFor();
    expect((await clientOf(alex))?.bankCardStatus).toBeGreaterThan(0);
  });
});
