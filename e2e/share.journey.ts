import { readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { usePerson } from './browser';
import { press } from './press';
import { signIn, typeCode } from './steps';

/** PNG files start with their width and height. */
const sizeOf = (file: string): readonly number[] => {
  const bytes = readFileSync(file);
  return [bytes.readUInt32BE(16), bytes.readUInt32BE(20)];
};

describe('sharing a trade', () => {
  const person = usePerson({ deviceScaleFactor: 1 });

  it('creates a picture with a caption, saves it and shares it', async () => {
    const { page } = person;
    await signIn(page);
    await press(page.getByRole('link', { name: 'Portfolio' }));
    await press(page.getByRole('tab', { name: 'History' }));
    await press(page.locator('main button:has-text("+$")').first());
    await press(page.getByRole('button', { name: 'Share' }));
    const caption = page.getByRole('textbox', { name: 'Add a caption' });
    expect(await caption.inputValue()).toBe("You're making some serious money!");
    // The picture has room for so many lines, and never hides any.
    await caption.fill(Array.from({ length: 12 }, (_, line) => `${line + 1}`).join('\n'));
    await expect.poll(() => caption.inputValue()).toMatch(/^1\n(\d\n)+9$/);
    await caption.press('Enter');
    await expect.poll(() => caption.inputValue()).toMatch(/9$/);
    await caption.fill('Gute Woche 🎉');
    expect(await accessibilityFaults(page)).toEqual([]);

    const saved = page.waitForEvent('download');
    await press(page.getByRole('button', { name: 'Save picture' }));
    const file = await saved;
    expect(file.suggestedFilename()).toMatch(/^trade\d{4}-\d\d-\d\dT\d\d_\d\d_\d\d\.\d{3}Z\.png$/);
    expect(sizeOf(await file.path())).toEqual([1080, 1080]);

    await page.evaluate(() => {
      Object.assign(navigator, {
        canShare: () => true,
        share: async ({ text, files }: ShareData) => Object.assign(window, { shared: [text, files?.[0]?.type] }),
      });
    });
    await press(page.getByRole('button', { name: 'Share' }));
    await expect.poll(() => page.evaluate(() => Reflect.get(window, 'shared'))).toEqual(['Gute Woche 🎉', 'image/png']);

    await page.reload();
    await typeCode(page, '123456');
    await caption.waitFor();
    await page.goto('/1001/portfolio/history/1/share-trade/EURUSD');
    await typeCode(page, '123456');
    await page.waitForURL('**/portfolio?portfolio-page-type=history');
  });
});
