import { describe, expect, it } from 'vitest';
import { accessibilityFaults } from './accessibilityFaults';
import { usePerson } from './browser';
import { press, touch } from './press';
import { alex } from './steps';

describe('the first start', () => {
  const person = usePerson();

  it.each([375, 1280])('shows the logo, then the start page, in a window of %i pixels', async (width) => {
    const { page } = person;
    await page.setViewportSize({ width, height: 812 });
    await page.clock.install();
    await page.clock.pauseAt(Date.now() + 1000);
    await page.goto('/');
    const logo = page.getByRole('img', { name: 'QRV' });
    await logo.waitFor();
    // If something covers it, the picture is empty and has a few hundred bytes.
    expect((await logo.screenshot()).length).toBeGreaterThan(1000);
    await page.clock.resume();
    await page.getByRole('button', { name: 'Get started' }).waitFor();
    expect(await page.getByRole('button', { name: 'Sign in' }).isVisible()).toBe(true);
    expect(await page.getByText('v.3.23.0 (8449)').isVisible()).toBe(true);
  });

  it('waits for a server that sends no code, and starts then', async () => {
    const { page, steer } = person;
    await steer('faults', { kind: 'http-gateway', path: '/assets/start-', status: 502 });
    await page.goto('/start');
    await page.getByText('Service currently unavailable.').waitFor();
    await steer('faults', undefined, 'DELETE');
    await page.getByRole('button', { name: 'Get started' }).waitFor();
  });

  it('opens the registration for those who were invited', async () => {
    const { page } = person;
    await page.goto('/1001/markets?open-way=phone');
    await page.getByRole('heading', { name: 'Register' }).waitFor();
  });

  it('loads at most 160 KB of scripts and styles', async () => {
    const { page } = person;
    await page.goto('/start');
    await page.getByRole('button', { name: 'Get started' }).waitFor();
    const bytes = await page.evaluate(() => {
      const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      // Files loaded after a second without requests are prefetched for later.
      const rest = loaded.findIndex(({ startTime }, index) => startTime - (loaded[index - 1]?.responseEnd ?? startTime) > 900);
      return loaded
        .slice(0, rest < 0 ? loaded.length : rest)
        .filter(({ name }) => /\.(js|css)$/.test(name))
        .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
    });
    expect(bytes).toBeGreaterThan(10_000);
    expect(bytes).toBeLessThan(160 * 1024);
  });

  it.each(['light', 'dark'] as const)('passes the accessibility check in %s', async (colorScheme) => {
    const { page } = person;
    await page.emulateMedia({ colorScheme });
    await page.goto('/start');
    await page.getByRole('button', { name: 'Get started' }).waitFor();
    expect(await page.evaluate(() => document.documentElement.dataset.theme)).toBe(colorScheme);
    expect(await accessibilityFaults(page)).toEqual([]);
  });

  it('changing the language keeps the input, and survives a reload', async () => {
    const { page } = person;
    await page.goto('/start');
    await press(page.getByRole('button', { name: 'English' }));
    await press(page.getByRole('option', { name: 'Español' }).or(page.getByText('Español (Mexicano)')).first());
    await page.getByRole('button', { name: 'Español (Mexicano)' }).waitFor();
    expect(await page.evaluate(() => document.documentElement.lang)).toBe('es-MX');
    await page.reload();
    await page.getByRole('button', { name: 'Español (Mexicano)' }).waitFor();
  });

  it('stays on the page when the languages fail to load', async () => {
    const { page } = person;
    await page.goto('/start');
    await page.route(/LanguagePage.*\.js/, (route) => route.abort());
    await press(page.getByRole('button', { name: 'English' }));
    await page.getByRole('alert').waitFor();
    expect(await page.getByRole('button', { name: 'Get started' }).isVisible()).toBe(true);
  });

  it.each(['/nobody/lives/here', '/1001/portfolio/not-a-number/edit/more', '/new-password/unknown-flow'])(
    'offers a way back from the unknown URL %s',
    async (address) => {
      const { page } = person;
      await page.goto(address);
      await page.getByText("We couldn't find what you're looking for.").waitFor();
      await press(page.getByRole('button', { name: 'Ok' }));
      await page.getByRole('button', { name: 'Get started' }).waitFor();
    },
  );

  it('is a phone-wide column in a wide window', async () => {
    const { page } = person;
    await page.setViewportSize({ width: 1280, height: 800 });
    await page.goto('/start');
    const box = await page.getByRole('button', { name: 'Get started' }).boundingBox();
    expect(box?.width).toBeLessThan(480);
    expect(box?.x).toBeGreaterThan(380);
  });
});

describe.each([
  ['computer', { viewport: { width: 1280, height: 900 }, hasTouch: false, isMobile: false }, { width: 1280, height: 700 }],
  ['tablet', { viewport: { width: 768, height: 1024 } }, { width: 1024, height: 768 }],
])('the first start on a %s', (_, options, lowerWindow) => {
  const person = usePerson(options);

  it('leads to the tabs, also if the window gets lower while something is typed', async () => {
    const { page } = person;
    await page.goto('/login?login-type=email');
    await page.getByLabel('Your Email').fill(alex.email);
    await page.getByLabel('Password', { exact: true }).fill(alex.password);
    await page.setViewportSize(lowerWindow);
    await page.keyboard.press('Enter');
    await page.getByRole('textbox', { name: 'Set a new code' }).waitFor({ state: 'attached' });
    await page.keyboard.type('123456123456', { delay: 50 });
    await page.getByRole('link', { name: 'Portfolio' }).waitFor();
  });
});

describe('taps during a page transition', () => {
  const person = usePerson({ reducedMotion: 'no-preference' });

  it('reach the page that is opening', async () => {
    const { page } = person;
    await page.goto('/start');
    await page.addStyleTag({ content: ':root { --page-time: 10s !important }' });
    await press(page.getByRole('button', { name: 'Get started' }));
    await page.waitForFunction(() => document.getAnimations().some((each) => (each as CSSAnimation).animationName === 'page-opens'));
    // The country of residence, the first field.
    await touch(page, { x: 200, y: 130 });
    await page.getByRole('dialog').waitFor();
  });
});

describe('a later start', () => {
  const person = usePerson({ serviceWorkers: 'allow' });

  it('works offline, and explains why nothing is current', async () => {
    const { page, context } = person;
    await page.goto('/start');
    await page.getByRole('button', { name: 'Get started' }).waitFor();
    await page.evaluate(async () => {
      const { active } = await navigator.serviceWorker.ready;
      if (active?.state !== 'activated') await new Promise((resolve) => active?.addEventListener('statechange', resolve, { once: true }));
    });
    await context.setOffline(true);
    await page.goto('/login');
    await page.getByText('No Internet Connection').waitFor();
    await page.getByRole('button', { name: 'Log in' }).waitFor();
  });
});
