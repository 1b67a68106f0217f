import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type Person, usePerson } from './browser';
import { misfits } from './misfits';
import { press } from './press';
import { PushServiceOfBrowser } from './pushServiceOfBrowser';
import { alex, setHidden, signIn, typeCode } from './steps';

const lena = { email: 'lena@example.com', password: alex.password };
const ids = { alex: '11111111-1111-4111-8111-111111111111', lena: '44444444-4444-4444-8444-444444444444' };

const bell = (page: Page, unread: number) => page.getByRole('button', { name: unread ? `Notifications (${unread})` : 'Notifications' });
const card = (page: Page) => page.getByRole('article').filter({ has: page.getByRole('button', { name: 'Close' }) });

interface Notice {
  readonly clientId: string;
  readonly source: string;
  readonly content: string;
  readonly link?: string;
}

const notify = ({ steer }: Person, notice: Notice) => steer('notifications', notice);

/** Waits until this phone receives the user's messages. */
const reached = (page: Page) =>
  Promise.all([
    page.waitForResponse(/push\/messages/),
    page.waitForResponse((response) => response.request().method() === 'PUT' && response.request().postData() === '{"enabled":true}'),
  ]);

describe('push notifications', () => {
  const person = usePerson();

  it('one received while the app was locked opens its page after unlocking', async () => {
    const { page } = person;
    await Promise.all([reached(page), signIn(page)]);
    // Again, by the new page.
    await Promise.all([reached(page), page.goto('/insights')]);
    await notify(person, { clientId: ids.alex, source: 'Deposit', content: 'It is there.', link: '/1001/portfolio' });
    expect(await card(page).isVisible()).toBe(false);
    await typeCode(page, '123456');
    await press(card(page).getByRole('button', { name: 'It is there.' }));
    await page.waitForURL('/1001/portfolio');
    await card(page).waitFor({ state: 'hidden' });
    // Opening one marks it as read: three are left.
    await bell(page, 3).waitFor();
  });

  it('one about the open page starts it anew, and the way back leads to what was there before', async () => {
    const { page, steer } = person;
    const open = async (link: string) => {
      await notify(person, { clientId: ids.lena, source: 'Trading', content: link, link });
      await press(card(page).getByRole('button', { name: link }));
    };
    await steer('accounts/1006', { readOnly: false });
    await Promise.all([reached(page), signIn(page, lena)]);
    await open('/1006/portfolio');
    await press(page.getByRole('button', { name: /^EURUSD/ }));
    await press(page.getByRole('button', { name: /^Close trade/ }));
    await page.getByRole('dialog', { name: /^Close trade/ }).waitFor();
    await open('/1006/portfolio');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await press(page.getByRole('button', { name: /^Close trade/ }));
    await page.getByRole('dialog', { name: /^Close trade/ }).waitFor();
    await open('/1006/portfolio?portfolio-page-type=history');
    await page.getByRole('tab', { name: 'History', selected: true }).waitFor();
    expect(await page.getByRole('dialog').count()).toBe(0);

    await page.setViewportSize({ width: 320, height: 568 });
    await press(page.getByRole('link', { name: 'Profile' }));
    await page.getByRole('button', { name: /^History/ }).scrollIntoViewIfNeeded();
    await open('/trading-accounts?highlight-account-id=1006');
    const shown = page.locator('li[aria-current=true]');
    await shown.getByText('500006').waitFor();
    expect(await page.getByRole('main').evaluate(({ scrollTop }) => scrollTop)).toBe(0);
    await press(page.locator('[data-ring]'));
    await press(page.getByRole('button', { name: 'Lena Fischer' }));
    await page.waitForURL('/profile-details');
    await open('/trading-accounts?highlight-account-id=1007');
    await shown.getByText('500007').waitFor();
    await press(page.locator('[data-ring]'));
    await shown.getByText('Add new demo account').waitFor();
    await page.goBack();
    await page.getByRole('button', { name: 'Log out' }).waitFor();
    await page.goBack();
    await shown.getByText('Add new demo account').waitFor();
  });

  it('the next user on the same phone sees none of the previous one', async () => {
    const { page } = person;
    await Promise.all([reached(page), signIn(page)]);
    await notify(person, { clientId: ids.alex, source: 'Withdrawal', content: 'For Alex alone' });
    await card(page).getByText('For Alex alone').waitFor();
    await page.goto('/profile-details');
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: 'Log out' }));
    await page.waitForURL('/start');
    await notify(person, { clientId: ids.alex, source: 'Withdrawal', content: 'For Alex alone' });
    await Promise.all([reached(page), signIn(page, lena)]);
    await notify(person, { clientId: ids.alex, source: 'Withdrawal', content: 'For Alex alone' });
    await notify(person, { clientId: ids.lena, source: 'Something that takes more than a single line', content: 'For Lena' });
    await card(page).getByText('For Lena').waitFor();
    // The second tap must not reach anything below.
    await press(card(page).getByRole('button', { name: 'Close' }), { times: 2 });
    expect(new URL(page.url()).pathname).toBe('/1004/markets');
    await press(bell(page, 1));
    await page.getByRole('button', { name: /For Lena/ }).waitFor();
    expect(await misfits(page, { mayEndInDots: true })).toEqual([]);
    expect(await page.getByText('For Alex alone').count()).toBe(0);
  });

  it('a stop-out is reported at once', async () => {
    const { page, steer } = person;
    const isOpen = async () =>
      ((await steer('state')) as { orders: { accountId: string }[] }).orders.some((order) => order.accountId === '1006');
    await Promise.all([reached(page), signIn(page, lena)]);
    await steer('price/EURUSD', { percent: -20 });
    await expect.poll(isOpen, { interval: 50 }).toBe(false);
    const closed = Date.now();
    await card(page).getByText('Closed by stop-out').waitFor();
    // Pushed, and not found by a refresh. Most of this time is for busy machines.
    expect(Date.now() - closed).toBeLessThan(10_000);
  });

  it('the list loads to its end, and read marks are synchronised between devices', async () => {
    const { page, steer } = person;
    await signIn(page);
    await press(bell(page, 3));
    const list = page.getByRole('dialog', { name: 'Notifications' });
    await press(list.getByRole('button', { name: /^Deposit/ }).first());
    await press(page.getByRole('dialog', { name: 'Deposit' }).getByRole('button', { name: 'Close' }).last());
    const entries = list.locator('button:has(time)');
    await expect
      .poll(async () => {
        await entries.last().scrollIntoViewIfNeeded();
        return entries.count();
      })
      .toBe(45);
    await press(list.getByRole('button', { name: 'Close', exact: true }));
    await bell(page, 2).waitFor();
    const calls = JSON.stringify(await steer('requests'));
    expect(calls).toMatch(/"PATCH","path":"[^"]*notifications\/n-1"/);
  });

  it('shows no message above the list that contains it', async () => {
    const { page } = person;
    await Promise.all([reached(page), signIn(page)]);
    await notify(person, { clientId: ids.alex, source: 'Deposit', content: 'The first 20.00 USD' });
    const first = 'The first **** USD';
    await card(page).getByText(first).waitFor();
    await press(bell(page, 4));
    const list = page.getByRole('dialog', { name: 'Notifications' });
    await list.getByText(first).waitFor();
    await card(page).waitFor({ state: 'hidden' });
    await notify(person, { clientId: ids.alex, source: 'Deposit', content: 'The second one' });
    await list.getByText('The second one').waitFor();
    expect(await card(page).count()).toBe(0);
    await press(list.getByRole('button', { name: /The first/ }));
    await page.getByText('The first 20.00 USD', { exact: true }).waitFor();
  });

  it('leaves the header free, also of a layer that slides in, on a rotated phone, and while offline', async () => {
    const { page, steer } = person;
    await page.emulateMedia({ reducedMotion: 'no-preference' });
    await Promise.all([reached(page), signIn(page)]);
    await notify(person, { clientId: ids.alex, source: 'Deposit', content: 'It is there.' });
    await card(page).waitFor();
    // As on a hidden page, the message does not go by itself: how long the next steps take depends on the machine.
    await page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true });
      document.dispatchEvent(new Event('focusin'));
    });
    await steer('faults', { kind: 'hub-status', target: 'PlaceOrder', status: 7 });
    // The message covers the first rows.
    await press(page.getByText('AUDUSD').first());
    await press(page.getByRole('button', { name: /^Buy/ }));
    await press(page.getByRole('button', { name: /^Confirm Buy/ }));
    await press(page.getByRole('button', { name: /Tap for details$/ }));
    await press(page.getByRole('dialog', { name: 'Error' }).getByRole('button', { name: 'Back' }));
    await press(page.getByRole('button', { name: 'Cancel' }));
    await page.evaluate(() => history.pushState({}, '', '/1001/portfolio/history/900001/share-trade/EURUSD'));
    await page.setViewportSize({ width: 812, height: 375 });
    await press(page.getByRole('main').getByRole('button', { name: 'Close' }));
    await page.waitForURL('/1001/portfolio/history/900001');
    // The strip about the outage moves the header down.
    await page.context().setOffline(true);
    await page.locator('[data-strip]').waitFor();
    await page.getByRole('button', { name: 'Back' }).hover({ trial: true });
    expect(await card(page).count()).toBe(1);
  });

  it('a message for everybody opens its page, after the sign-in if necessary', async () => {
    const { page, url } = person;
    const [stream] = await Promise.all([page.waitForResponse(/push\/messages/), page.goto('/start')]);
    const token = new URL(stream.url()).searchParams.get('token');
    const openLink = async (link: string) => {
      const message = { title: 'News', body: link, landing: true, link };
      const headers = { 'Content-Type': 'application/json' };
      await fetch(`${url}/outside/push/messages`, { method: 'POST', headers, body: JSON.stringify({ token, message }) });
      await press(card(page).getByRole('button', { name: link }));
    };
    await openLink('/registration');
    await page.waitForURL('/registration');
    await page.goBack();
    await openLink('/insights');
    await page.waitForURL('/login');
  });
});

describe('notifications of the operating system', () => {
  const pushService = new PushServiceOfBrowser();
  const person = usePerson({ serviceWorkers: 'allow', permissions: ['notifications'], sendWebPush: pushService.send });
  const worker = () => person.context.serviceWorkers()[0];
  const onPhone = () => worker()?.evaluate(`registration.getNotifications().then((all) => all.map(({ body }) => body))`);
  /** The system notifications after the next one was shown. Reading them while the browser shows one would remove it. */
  const nextOnPhone = async (come: () => Promise<unknown>) => {
    await worker()?.evaluate(`{
      const { showNotification } = ServiceWorkerRegistration.prototype;
      self.shown = new Promise((resolve) => {
        registration.showNotification = (...message) => {
          const showing = showNotification.apply(registration, message);
          resolve(showing);
          return showing;
        };
      });
      undefined;
    }`);
    await come();
    await worker()?.evaluate('shown');
    return onPhone();
  };
  /** Clicks the notification and returns the URL that it opens. */
  const pressNotification = () =>
    worker()?.evaluate<string>(`new Promise((resolve) => {
      clients.openWindow = async (url) => resolve(url);
      registration.getNotifications().then(([notification]) => {
        const press = new ExtendableEvent('notificationclick');
        dispatchEvent(Object.assign(press, { notification, waitUntil: () => clients.matchAll().then(({ length }) => length && resolve('')) }));
      });
    })`);

  /** Returns a function that hands data to the service worker, as the browser does with a push. */
  const findWorker = async ({ context, page, url }: Person) => {
    await page.evaluate('navigator.serviceWorker.ready.then(() => undefined)');
    const browser = await context.newCDPSession(page);
    const registered = new Promise<string>((resolve) =>
      browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) => first && resolve(first.registrationId)),
    );
    await browser.send('ServiceWorker.enable');
    const registrationId = await registered;
    return (data: string) => browser.send('ServiceWorker.deliverPushMessage', { origin: url, registrationId, data });
  };
  const closeApp = async (page: Page) => {
    await page.goto('about:blank');
    // On a busy machine the browser counts the closed page for a while.
    await expect.poll(() => worker()?.evaluate('clients.matchAll({ includeUncontrolled: true }).then(({ length }) => length)')).toBe(0);
  };

  it('appear while the app is in the background, and open their page', async () => {
    const { page } = person;
    await Promise.all([reached(page), signIn(page)]);
    await page.evaluate('navigator.serviceWorker.ready.then(() => undefined)');
    const hide = `Object.defineProperty(document, 'hidden', { value: true });
      document.dispatchEvent(new Event('visibilitychange'))`;
    await page.evaluate(hide);
    const deposit = { clientId: ids.alex, source: 'Deposit', content: 'It is there.', link: '/1001/portfolio' };
    expect(await nextOnPhone(() => notify(person, deposit))).toEqual(['It is there.']);
    expect(await card(page).count()).toBe(0);
    await pressNotification();
    await page.waitForURL('/1001/portfolio');
    await bell(page, 3).waitFor();

    const another = { clientId: ids.alex, source: 'Deposit', content: '20 USD for Alex alone' };
    expect(await nextOnPhone(() => notify(person, another))).toEqual(['**** USD for Alex alone']);
    await press(page.getByRole('link', { name: 'Profile' }));
    await press(page.getByRole('button', { name: 'Show amounts' }));
    expect(await nextOnPhone(() => notify(person, another))).toContain('20 USD for Alex alone');
    await press(page.getByRole('button', { name: 'Alex Morgan' }));
    await press(page.getByRole('button', { name: 'Log out' }));
    await page.waitForURL('/start');
    await expect.poll(onPhone).toEqual([]);
  });

  it('appear while the app is closed, and open their page after the access code', async () => {
    const { page } = person;
    await signIn(page);
    const come = await findWorker(person);
    await closeApp(page);
    const link = '/1001/portfolio';
    const deposit = { title: 'Deposit', body: 'It is there.', uniqueMessageId: 'n-1', link };
    expect(await nextOnPhone(() => come(JSON.stringify(deposit)))).toEqual(['It is there.']);
    await page.goto((await pressNotification()) ?? '');
    await typeCode(page, '123456');
    await page.waitForURL(link);
    await bell(page, 2).waitFor();

    // Messages are not shown twice, and unreadable ones appear without text.
    await come(JSON.stringify({ title: 'Deposit', body: 'On the page already' }));
    await page.goto('about:blank');
    expect(await nextOnPhone(() => come('{'))).toEqual(['']);

    // Signed out on the locked page, where the broker cannot be told.
    await page.goto('/access-code');
    await press(page.getByRole('button', { name: 'EXIT' }));
    await page.waitForURL('/start');
    await expect.poll(onPhone).toEqual([]);
    await page.goto('about:blank');
    await come(JSON.stringify({ title: 'Deposit', body: 'For Alex alone' }));
    // An app in the background passes on another copy of each message.
    const everybody = JSON.stringify({ title: 'News', body: 'For everybody', landing: true });
    for (const way of ['through the app', 'from the browser']) {
      expect(await nextOnPhone(() => come(everybody)), way).toEqual(['For everybody']);
    }
  });

  it('are sent to the closed app of the signed-in user alone', async () => {
    const { page, context, steer } = person;
    await pushService.serve(context);
    const subscribed = () => page.waitForResponse((response) => /"endpoint"/.test(response.request().postData() ?? ''));
    const { messages } = pushService;
    await context.clearPermissions();
    await Promise.all([reached(page), signIn(page)]);
    expect(pushService.endpoint).toBeUndefined();
    const allow = async () => {
      await context.grantPermissions(['notifications']);
      await Promise.all([subscribed(), setHidden(page, false)]);
    };
    // In the phone's settings.
    await allow();
    await context.clearPermissions();
    await page.evaluate(`askPushService('end')`);
    await setHidden(page, false);
    await allow();

    const deliver = await findWorker(person);
    const come = async (notice: Notice) => {
      await notify(person, notice);
      await deliver(messages.pop() ?? '');
    };
    await closeApp(page);
    const link = '/1001/portfolio';
    const deposit = { clientId: ids.alex, source: 'Deposit', content: '20 USD for Alex alone', link };
    // A phone that wakes up may open its database only at the next attempt.
    await worker()?.evaluate(`{
      const { open } = IDBFactory.prototype;
      IDBFactory.prototype.open = () => {
        IDBFactory.prototype.open = open;
        throw new Error('Lost');
      };
    }`);
    expect(await nextOnPhone(() => come(deposit))).toEqual(['**** USD for Alex alone']);
    await page.goto((await pressNotification()) ?? '');
    await typeCode(page, '123456');
    await page.waitForURL(link);

    // The open app shows it once.
    await come(deposit);
    await card(page).getByText('**** USD for Alex alone').waitFor();
    expect(await onPhone()).toEqual([]);

    // The broker has another key now.
    pushService.serverKey = 'b2xk';
    await Promise.all([subscribed(), page.goto('/profile-details')]);
    await closeApp(page);
    expect(await nextOnPhone(() => come(deposit))).toEqual(['**** USD for Alex alone']);

    // The browser replaces the subscription.
    const renewed = JSON.stringify(pushService.subscribe(pushService.serverKey));
    await worker()?.evaluate(`new Promise((waitUntil) => {
      PushManager.prototype.subscribe = async () => (${renewed});
      dispatchEvent(Object.assign(new ExtendableEvent('pushsubscriptionchange'), { waitUntil }));
    })`);
    await notify(person, deposit);
    expect(messages.splice(0)).toHaveLength(1);

    await page.goto('/profile-details');
    await typeCode(page, '123456');
    await press(page.getByRole('button', { name: 'Log out' }));
    await page.waitForURL('/start');
    await expect.poll(() => pushService.endpoint).toBeUndefined();
    await Promise.all([subscribed(), signIn(page, lena)]);
    await closeApp(page);
    await notify(person, deposit);
    expect(messages).toEqual([]);
    await steer('price/EURUSD', { percent: -20 });
    await expect.poll(() => messages.join()).toContain('Closed by stop-out');

    // Without a network, the broker does not learn about the sign-out.
    await page.goto('/access-code');
    await context.setOffline(true);
    await press(page.getByRole('button', { name: 'EXIT' }));
    await page.waitForURL('/start');
    await expect.poll(() => pushService.endpoint).toBeUndefined();
  });
});
