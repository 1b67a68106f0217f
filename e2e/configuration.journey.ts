import { describe, it } from 'vitest';
import { usePerson } from './browser';
import { press } from './press';
import { alex, leaveForTenMinutes, setCode, signIn, submitLogin } from './steps';

describe('an app that stays open', () => {
  const person = usePerson();

  it('trading that is disabled and enabled later also changes in an app that stays open', async () => {
    const { page, steer } = person;
    await signIn(page);
    await steer('config', { disable_trading: true });
    await leaveForTenMinutes(page);
    await page.getByText('Please contact Customer Support').waitFor();
    await press(page.getByRole('button', { name: 'TALK TO US' }));
    await page.locator('iframe').waitFor();
    await page.goBack();
    await steer('config', { disable_trading: null });
    await leaveForTenMinutes(page);
    await page.waitForURL(/\/markets$/);
  });

  it('shows favourites and accounts that another device has added', async () => {
    const { page } = person;
    await signIn(page);
    await page.getByRole('button', { name: /^EURUSD/ }).waitFor();
    const post = async (path: string, data: object, token?: string) =>
      (await page.request.post(`/api/${path}`, { data, headers: token ? { Authorization: `Bearer ${token}` } : {} })).json();
    const login = { login: alex.email, password: alex.password, deviceSerialNumber: 'another', appVersion: '1', rememberMe: true };
    const { accessToken } = await post('auth/v1/signin/mobile-user', login);
    const favorites = JSON.stringify({ category: { id: 0 }, symbols: ['XAUUSD'] });
    await post('trading-accounts/v1/trading-accounts?TradingAccount=500001&ApplicationId=1', { settings: { favorites } }, accessToken);
    const opened = await post('trading-accounts/v1/items/demo', { tradingAccountType: 0, leverage: 100, balance: 1000 }, accessToken);

    await leaveForTenMinutes(page);
    await press(page.getByRole('tab', { name: 'Favorites' }));
    await page.getByRole('button', { name: /^XAUUSD/ }).waitFor();
    await press(page.getByRole('banner').getByRole('button').first());
    await page.getByRole('radio', { name: new RegExp(opened.tradingAccountNumber) }).waitFor();
  });

  it('who signs in while trading is disabled starts on the accounts', async () => {
    const { page, steer } = person;
    await steer('config', { disable_trading: true });
    await submitLogin(page, alex);
    await setCode(page);
    await page.waitForURL('/trading-accounts');
  });
});
