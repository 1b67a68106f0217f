import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { keptLog } from '../../testing/keptLog';
import type { SessionStatus } from '../model/authService';
import { NewPasswordHolder } from './newPasswordHolder';
import { IncorrectPasswordException } from './passwordFailures';
import { RequestCodeHolder } from './requestCodeHolder';

const { log, entries } = keptLog();
const navigation = fakeNavigation();

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
});
afterEach(() => {
  vi.useRealTimers();
  expect(JSON.stringify(entries)).not.toMatch(/Secret|7700900123|alex@|123456/);
});

const newPassword = (flow: 'password-reset' | 'password-change') => {
  const requests = {
    requestChangeCode: vi.fn(async () => undefined),
    requestResetCode: vi.fn(async () => undefined),
    change: vi.fn(async () => undefined),
    reset: vi.fn(async () => undefined),
  };
  const status = new BehaviorSubject<SessionStatus>(flow === 'password-change' ? 'authorized' : 'signedOut');
  const session = { endBy: (change: () => Promise<void>) => change().then(() => status.next('signedOut')), signOut: vi.fn(), status };
  const params = { flow, provider: 'phone', value: '447700900123', phoneCountryId: 826 } as const;
  const services = { params, user: undefined, requests, session, navigation, onDone: () => undefined, log };
  return { requests, session, holder: new NewPasswordHolder(services) };
};

const passwords = { verificationCode: '123456', oldPassword: 'Secret123', newPassword: 'Secret456', passwordConfirm: 'Secret456' };

it('counts down by the clock, also after the page was suspended', async () => {
  const { holder, requests } = newPassword('password-reset');
  await vi.advanceTimersByTimeAsync(2000);
  expect(holder.state.data?.remaining).toBe(58_000);
  vi.setSystemTime(Date.now() + 50_000);
  await vi.advanceTimersByTimeAsync(1000);
  expect(holder.state.data?.remaining).toBe(7000);
  await vi.advanceTimersByTimeAsync(9000);
  expect(holder.state.data?.remaining).toBe(0);
  await holder.add({ type: 'ResendCodeEvent' });
  expect(requests.requestResetCode).toHaveBeenCalledWith({ provider: 'phone', value: '447700900123', countryId: 826 });
  expect(holder.state.data).toMatchObject({ remaining: 60_000, isResent: true });
  // The phone's clock is corrected, for example in a new time zone.
  vi.setSystemTime(Date.now() - 7_200_000);
  await vi.advanceTimersByTimeAsync(61_000);
  expect(holder.state.data?.remaining).toBe(0);
  holder.dispose();
  expect(vi.getTimerCount()).toBe(0);
});

it('signs out after a successful change only', async () => {
  const { holder, requests, session } = newPassword('password-change');
  const failure = new IncorrectPasswordException({});
  requests.change.mockRejectedValueOnce(failure);
  await expect(holder.send({ type: 'SubmitEvent', ...passwords })).rejects.toBe(failure);
  expect(session.status.value).toBe('authorized');
  await holder.send({ type: 'SubmitEvent', ...passwords });
  expect(requests.change).toHaveBeenLastCalledWith(
    { verificationCode: '123456', password: 'Secret456', confirmation: 'Secret456' },
    'Secret123',
  );
  expect(session.status.value).toBe('signedOut');
  holder.dispose();
});

const asking = () => {
  const { requests } = newPassword('password-reset');
  return { requests, holder: new RequestCodeHolder({ flow: 'password-reset', user: undefined, requests, navigation, log }) };
};
const sendCode = { type: 'RequestVerificationCodeEvent', provider: 'phone', login: '447700900123', phoneCountryId: 826 } as const;

it('sends the code to the chosen contact, and continues only after it was sent', async () => {
  const { holder, requests } = asking();
  requests.requestResetCode.mockRejectedValueOnce(new NetworkUnavailableFailure());
  await expect(holder.send(sendCode)).rejects.toBeInstanceOf(NetworkUnavailableFailure);
  expect(navigation.push).not.toHaveBeenCalled();
  await holder.send({ ...sendCode, provider: 'email', login: 'alex@example.com' });
  expect(requests.requestResetCode).toHaveBeenLastCalledWith({ provider: 'email', value: 'alex@example.com', countryId: 826 });
  expect(navigation.push).toHaveBeenCalledExactlyOnceWith(
    '/new-password/password-reset?confirmation-code-provider=email&phone-country-id=826',
    { contact: { email: 'alex@example.com' } },
  );
});

it('does not navigate when the user left while the code was being sent', async () => {
  const { holder } = asking();
  const sending = holder.add(sendCode);
  holder.dispose();
  await sending;
  expect(navigation.push).not.toHaveBeenCalled();
});
