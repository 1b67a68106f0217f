import { describe, expect, it } from 'vitest';
import { routes } from './routes';

const query = (location: string) => new URL(location, 'http://app').searchParams;

describe('locations', () => {
  it.each([
    [routes.start.location(), '/start'],
    [routes.login.location({ loginType: 'phone' }), '/login'],
    [routes.login.location({ loginType: 'email', email: 'a+b@x.org' }), '/login?login-type=email&email=a%2Bb%40x.org'],
    [
      routes.browser.location({ initialUrl: 'https://x.org/a?b=1', goBackProps: true }),
      '/browser/https%3A%2F%2Fx.org%2Fa%3Fb%3D1?go-back-props=true',
    ],
    [
      routes.portfolio.location({ accountId: '1001', portfolioPageType: 'trades', symbolToShow: 'EURUSD' }),
      '/1001/portfolio?symbol-to-show=EURUSD',
    ],
    [
      routes.transactionOverview.location({ accountId: '1001', transactionId: 'tx-1' }),
      '/trading-accounts/1001/transaction-overview/tx-1?show-open-transition=true',
    ],
  ])('%s', (location, wanted) => expect(location).toBe(wanted));

  it.each([
    ['email', 'email'],
    ['phone', 'phone'],
    ['2', 'phone'],
  ])('the sign-in type %s means %s', (type, wanted) =>
    expect(routes.login.read({}, query(`/login?login-type=${type}`)).loginType).toBe(wanted),
  );

  it('parses its own output', () => {
    const location = routes.newPassword.location({ passwordChangeFlow: 'password-reset', phoneCountryId: 826 });
    expect(routes.newPassword.read({ passwordChangeFlow: 'password-reset' }, query(location))).toEqual({
      passwordChangeFlow: 'password-reset',
      confirmationCodeProvider: 'phone',
      confirmationMethodValue: undefined,
      phoneCountryId: 826,
    });
  });

  it.each([
    [
      'a boolean that is none',
      () => routes.accessCodeSetup.read({}, query('/?requested-biometrics-set-enable=yes')),
      'Cannot convert "yes" into a bool.',
    ],
    ['an order number that is none', () => routes.orderEdit.read({ accountId: '1', orderId: 'x' }, query('/')), '"x" is not a number'],
    ['an unknown member', () => routes.newPassword.read({ passwordChangeFlow: 'other' }, query('/')), '"other" is unknown here'],
    ['a missing part', () => routes.markets.read({}, query('/')), '"accountId" is missing'],
  ])('rejects %s', (_, read, message) => expect(read).toThrow(message));
});
