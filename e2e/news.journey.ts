import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { usePerson } from './browser';
import { misfits } from './misfits';
import { press } from './press';
import { signIn } from './steps';

const stories = (page: Page) => page.locator('[role=tabpanel]:not([inert]) button:has(time)');

async function openInsights(page: Page): Promise<void> {
  await signIn(page);
  await press(page.getByRole('link', { name: 'Insights' }));
  await stories(page).nth(9).waitFor();
}

describe('news', () => {
  const person = usePerson();

  it('loads the categories to their ends, and restores the scroll positions', async () => {
    const { page } = person;
    await openInsights(page);
    await expect
      .poll(async () => {
        await stories(page).last().scrollIntoViewIfNeeded();
        return page.getByText('All news loaded').count();
      })
      .toBe(1);
    expect(await stories(page).count()).toBe(34);

    const story = stories(page).nth(20);
    await story.scrollIntoViewIfNeeded();
    const place = await story.boundingBox();
    await press(story);
    await page.waitForURL('**/insights/articles/792');
    await page.goBack();
    await expect.poll(() => stories(page).nth(20).boundingBox()).toEqual(place);

    await press(page.getByRole('tab', { name: 'Education' }));
    await expect.poll(() => stories(page).count()).toBe(3);
    await press(page.getByRole('tab', { name: 'Market News' }));
    await expect.poll(() => stories(page).nth(20).boundingBox()).toEqual(place);
  });

  it('articles are sanitised and readable', async () => {
    const { page, context } = person;
    await openInsights(page);
    await press(stories(page).first());
    await page.getByRole('heading', { name: 'Dollar steady before jobs data & Friday’s report' }).waitFor();
    const article = page.getByRole('article');
    await article.getByText('Key levels').waitFor();
    expect(await article.getByText('Subscribe').count()).toBe(0);
    expect(await article.getByRole('link').evaluateAll((links) => links.map((link) => `${link.getAttribute('rel')}`))).toEqual(
      Array(3).fill('noopener noreferrer'),
    );
    await press(article.getByText('Read all reports'));
    const opening = context.waitForEvent('page');
    await press(article.getByRole('link', { name: 'gold' }));
    const site = await opening;
    expect(await site.evaluate(() => window.opener)).toBeNull();
    await site.close();
    expect(await misfits(page)).toEqual([]);
    expect(await accessibilityFaults(page)).toEqual([]);

    // A small picture stays in its line; one with wrong figures keeps its own proportions; the tracking pixel is not loaded.
    const pictures = article.locator('img[src*="/dollar-"]:not([src*="-812-"])');
    await pictures.last().scrollIntoViewIfNeeded();
    const shapes = () =>
      pictures.evaluateAll((images) =>
        images.map((image) => [image.clientWidth, Math.round((100 * image.clientWidth) / image.clientHeight)]),
      );
    await expect.poll(shapes).toEqual([
      [24, 150],
      [335, 150],
    ]);

    await press(article.getByRole('button', { name: 'Dollar index, last five days' }));
    await page.getByRole('dialog', { name: 'Dollar index, last five days' }).getByRole('img').waitFor();
    await page.keyboard.press('Escape');
    expect(await page.evaluate(() => 'hacked' in window)).toBe(false);
  });

  it('shows read articles offline, and the rest after a retry or when online', async () => {
    const { page, steer } = person;
    await openInsights(page);
    await press(stories(page).first());
    await page.getByText('Key levels').waitFor();
    await page.goBack();
    await steer('faults', { kind: 'http-status', path: '/api/news', status: 500 });
    await press(stories(page).nth(3));
    await page.getByRole('heading', { name: 'Oil falls' }).waitFor();
    await page.getByRole('button', { name: 'Please try again' }).waitFor();
    await page.goBack();
    await press(stories(page).first());
    await page.getByText('Key levels').waitFor();
    await page.goBack();
    await press(page.getByRole('tab', { name: 'Market Outlook' }));
    const tryAgain = page.getByRole('button', { name: 'Please try again' });
    await tryAgain.waitFor();
    await steer('faults', undefined, 'DELETE');
    await press(tryAgain);
    await stories(page).nth(9).waitFor();

    await steer('faults', { kind: 'http-status', path: '/api/news', status: 500 });
    await press(page.getByRole('tab', { name: 'Education' }));
    await tryAgain.waitFor();
    await steer('faults', undefined, 'DELETE');
    await page.evaluate(() => dispatchEvent(new Event('online')));
    await stories(page).nth(2).waitFor();
  });
});
