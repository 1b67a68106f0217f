import { expect, it, vi } from 'vitest';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { keptLog } from '../../testing/keptLog';
import { WrongPasswordException } from '../model/sessionFailures';
import { LoginHolder } from './loginHolder';
import { LoginInputCache } from './loginInputCache';

const { log, entries } = keptLog();
const analytics = { logEvent: vi.fn() };
const navigation = fakeNavigation();

const login = (signIn: () => Promise<void>, cache = new LoginInputCache()) =>
  new LoginHolder({ session: { signIn }, cache, navigation, analytics, log });
const signInEvent = { type: 'SubmitLoginEvent', provider: 'phone', login: '447700900123', password: 'Secret123' } as const;

it('clears the input only after a successful sign-in', async () => {
  vi.stubGlobal('location', { search: '' });
  const cache = new LoginInputCache();
  cache.keep({ provider: 'phone', phone: '7700900123', countryIso: 'GB', email: '' });
  const failure = new WrongPasswordException({});
  await expect(login(() => Promise.reject(failure), cache).send(signInEvent)).rejects.toBe(failure);
  expect(cache.typed).toMatchObject({ phone: '7700900123', countryIso: 'GB' });
  expect(analytics.logEvent).not.toHaveBeenCalled();
  await login(async () => undefined, cache).send(signInEvent);
  expect(cache.typed).toBeUndefined();
});

it('writes no secrets to the log', async () => {
  const holder = login(async () => undefined);
  await holder.add(signInEvent);
  const contact = { provider: 'email', phone: '7700900123', countryIso: 'GB', email: 'alex@example.com' } as const;
  await holder.add({ type: 'ForgotPasswordLoginEvent', contact });
  expect(JSON.stringify(entries)).toContain('SubmitLoginEvent');
  expect(JSON.stringify(entries)).not.toMatch(/Secret|7700900123|alex@/);
});
