import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { HttpsException, NetworkUnavailableFailure } from '../backend/http/failures';
import { type LogEntry, Logger } from '../core/logger';
import { fakeNavigation } from '../testing/fakeNavigation';
import { AccessCodeHolder } from './accessCode/accessCodeHolder';
import { AccessCodeSetupHolder } from './accessCode/accessCodeSetupHolder';
import { LoginHolder } from './login/loginHolder';
import { LoginInputCache } from './login/loginInputCache';
import type { SessionStatus } from './model/authService';
import { WrongPasswordException } from './model/sessionFailures';
import { NewPasswordHolder } from './password/newPasswordHolder';
import { IncorrectPasswordException } from './password/passwordFailures';
import { RequestCodeHolder } from './password/requestCodeHolder';

const entries: LogEntry[] = [];
const log = new Logger('flowAuth', 'debug', [{ write: (entry) => void entries.push(entry) }]);
const analytics = { logEvent: vi.fn() };
const navigation = fakeNavigation();
const feedback = { key: vi.fn(), wrongCode: vi.fn() };

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  entries.length = 0;
});
afterEach(() => void vi.useRealTimers());

const login = (signIn: () => Promise<void>, cache = new LoginInputCache()) =>
  new LoginHolder({ session: { signIn }, cache, navigation, analytics, log });
const signInEvent = { type: 'SubmitLoginEvent', provider: 'phone', login: '447700900123', password: 'Secret123' } as const;

it('forgets what was typed only when a sign-in succeeds', async () => {
  const cache = Object.assign(new LoginInputCache(), { phone: '7700900123', countryIso: 'GB' });
  const failure = new WrongPasswordException({});
  await expect(login(() => Promise.reject(failure), cache).send(signInEvent)).rejects.toBe(failure);
  expect(cache).toMatchObject({ phone: '7700900123', countryIso: 'GB' });
  expect(analytics.logEvent).not.toHaveBeenCalled();
  await login(async () => undefined, cache).send(signInEvent);
  expect(cache.phone).toBeUndefined();
});

const unlocking = (behavior: 'standard' | 'change-pin-code', isRight: boolean) => {
  const session = {
    unlock: vi.fn(async () => isRight),
    unlockWithBiometrics: vi.fn(async () => false),
    open: vi.fn(async () => undefined),
    lock: {
      confirm: vi.fn(async () => isRight),
      endPermit: vi.fn(),
      canOpenWithBiometrics: async () => false,
      pauseLeft: vi.fn(async () => 0),
    },
    signOut: vi.fn(async () => undefined),
  };
  const isOnline = new BehaviorSubject(true);
  const holder = new AccessCodeHolder({ params: { behavior }, session, navigation, analytics, feedback, isOnline, log });
  return { session, isOnline, holder };
};

const type = async (holder: AccessCodeHolder, code: string): Promise<void> => {
  for (const digit of code) await holder.add({ type: 'DigitPushedAccessCodeEvent', digit: digit as '0' });
};

it('shakes off a wrong code and takes a new one', async () => {
  const { holder } = unlocking('standard', false);
  await type(holder, '1234569');
  expect(holder.state.data).toMatchObject({ code: '123456', isWrongCode: true, isShaking: true, isBusy: false });
  await vi.advanceTimersByTimeAsync(600);
  expect(holder.state.data).toMatchObject({ code: '', isWrongCode: true, isShaking: false });
  await type(holder, '1');
  expect(holder.state.data).toMatchObject({ code: '1', isWrongCode: false });
  holder.dispose();
});

it('lets the code be typed again when the app could not be opened', async () => {
  const { holder, session } = unlocking('standard', true);
  session.unlock.mockRejectedValueOnce(new HttpsException({ status: 503 }));
  await type(holder, '123456');
  expect(holder.state.data).toMatchObject({ code: '', isBusy: false });
  expect(holder.state.error).toBeInstanceOf(HttpsException);
  await type(holder, '123456');
  expect(analytics.logEvent).toHaveBeenCalledExactlyOnceWith('application_unlocked', { unlock_type: 'pin' });
});

it('goes on by itself when the right code was typed without a network and that returns', async () => {
  const { holder, session, isOnline } = unlocking('standard', true);
  isOnline.next(false);
  session.unlock.mockRejectedValueOnce(new NetworkUnavailableFailure());
  session.open.mockRejectedValueOnce(new NetworkUnavailableFailure());
  await type(holder, '123456');
  for (const isThere of [true, false, true]) {
    expect(analytics.logEvent).not.toHaveBeenCalled();
    isOnline.next(isThere);
    await vi.advanceTimersByTimeAsync(0);
  }
  expect([session.unlock, session.open].map((call) => call.mock.calls.length)).toEqual([1, 2]);
  expect(analytics.logEvent).toHaveBeenCalledOnce();
});

it('takes no code during a pause and counts it down', async () => {
  const { holder, session } = unlocking('standard', false);
  let left = 0;
  session.lock.pauseLeft.mockImplementation(async () => left);
  session.unlock.mockImplementation(async () => {
    left = 2_000;
    return false;
  });
  await type(holder, '000000');
  await vi.advanceTimersByTimeAsync(600);
  await type(holder, '1');
  expect(holder.state.data).toMatchObject({ code: '', pauseLeft: 2_000 });
  left = 0;
  await vi.advanceTimersByTimeAsync(1_000);
  await type(holder, '1');
  expect(holder.state.data).toMatchObject({ code: '1', pauseLeft: 0 });
  holder.dispose();
});

it('goes on to the change only after the old code, and leaves without signing out', async () => {
  const { holder, session } = unlocking('change-pin-code', true);
  await type(holder, '123456');
  expect(session.lock.confirm).toHaveBeenCalledWith('123456', 'change-pin-code');
  expect(navigation.replace).toHaveBeenCalledWith('/access-code-setup?behavior=change-pin-code');
  const other = unlocking('change-pin-code', true);
  await other.holder.add({ type: 'DigitPushedAccessCodeEvent', digit: 'exit' });
  expect(navigation.pop).toHaveBeenCalledOnce();
  expect(other.session.signOut).not.toHaveBeenCalled();
});

it('leads nobody to the change who went back while the code was compared', async () => {
  const { holder, session } = unlocking('change-pin-code', true);
  const typing = type(holder, '123456');
  session.lock.confirm.mockImplementation(async () => {
    holder.dispose();
    return true;
  });
  await typing;
  expect(navigation.replace).not.toHaveBeenCalled();
  expect(session.lock.endPermit).toHaveBeenCalledOnce();
});

const settingUp = (behavior: 'standard' | 'change-pin-code' | 'set-biometrics') => {
  const session = {
    setCode: vi.fn(async () => undefined),
    open: vi.fn(async () => undefined),
    lock: {
      isPresentCode: async (code: string) => code === '123456',
      canUseBiometrics: async () => false,
      setBiometricUsed: vi.fn(async () => true),
      endPermit: vi.fn(),
    },
  };
  const params = { behavior, requestedBiometricsSetEnable: false };
  const holder = new AccessCodeSetupHolder({ params, session, navigation, analytics, feedback, log });
  const typeCode = async (code: string): Promise<void> => {
    for (const digit of code) await holder.add({ type: 'DigitPushedAccessCodeSetupEvent', digit: digit as '0' });
  };
  return { session, holder, typeCode };
};

it('sets a code that was repeated rightly and opens the app', async () => {
  const { holder, session, typeCode } = settingUp('standard');
  await typeCode('123456123457');
  expect(holder.state.data).toMatchObject({ repeatCode: '123457', isMismatch: true });
  expect(session.setCode).not.toHaveBeenCalled();
  await holder.add({ type: 'DigitPushedAccessCodeSetupEvent', digit: 'delete' });
  await typeCode('6');
  expect(session.setCode).toHaveBeenCalledWith('123456');
  expect(session.open).toHaveBeenCalledOnce();
  expect(analytics.logEvent.mock.calls).toEqual([['set_unlock_pin'], ['log_in_success']]);
});

it('refuses the old code as the new one', async () => {
  const { holder, session, typeCode } = settingUp('change-pin-code');
  await typeCode('1234561');
  expect(holder.state.data).toMatchObject({ code: '123456', repeatCode: '', isOldCode: true });
  await holder.add({ type: 'DigitPushedAccessCodeSetupEvent', digit: 'delete' });
  await typeCode('7123457');
  expect(session.setCode).toHaveBeenCalledWith('123457');
  expect(navigation.replace).toHaveBeenCalledWith('/access-code-setup-success', expect.anything());
  holder.dispose();
  expect(session.lock.endPermit).toHaveBeenCalled();
});

it('refuses the old code also when it is repeated before it was compared', async () => {
  const { holder, session } = settingUp('change-pin-code');
  const digits = [...'123456123456'] as '1'[];
  await Promise.all(digits.map((digit) => holder.add({ type: 'DigitPushedAccessCodeSetupEvent', digit })));
  expect(session.setCode).not.toHaveBeenCalled();
  expect(holder.state.data).toMatchObject({ code: '123456', repeatCode: '', isOldCode: true, isBusy: false });
});

it('switches biometrics off on a device that offers them no longer', async () => {
  const { session } = settingUp('set-biometrics');
  await vi.advanceTimersByTimeAsync(0);
  expect(session.lock.setBiometricUsed).toHaveBeenCalledWith(false);
  expect(navigation.pop).toHaveBeenCalledOnce();
});

const newPassword = (flow: 'password-reset' | 'password-change') => {
  const requests = {
    requestChangeCode: vi.fn(async () => undefined),
    requestResetCode: vi.fn(async () => undefined),
    change: vi.fn(async () => undefined),
    reset: vi.fn(async () => undefined),
  };
  const status = new BehaviorSubject<SessionStatus>(flow === 'password-change' ? 'authorized' : 'signedOut');
  const session = { signOut: vi.fn(async () => undefined), status };
  const params = { flow, provider: 'phone', value: '447700900123', phoneCountryId: 826 } as const;
  const services = { params, user: undefined, requests, session, navigation, onDone: () => undefined, log };
  return { requests, session, holder: new NewPasswordHolder(services) };
};

const passwords = { verificationCode: ' 123456 ', oldPassword: 'Secret123', newPassword: 'Secret456', passwordConfirm: 'Secret456' };

it('counts the wait by the clock, also when the page slept', async () => {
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
  holder.dispose();
  expect(vi.getTimerCount()).toBe(0);
});

it('signs out after a change, and only then', async () => {
  const { holder, requests, session } = newPassword('password-change');
  const failure = new IncorrectPasswordException({});
  requests.change.mockRejectedValueOnce(failure);
  await expect(holder.send({ type: 'SubmitEvent', ...passwords })).rejects.toBe(failure);
  expect(session.signOut).not.toHaveBeenCalled();
  await holder.send({ type: 'SubmitEvent', ...passwords });
  expect(requests.change).toHaveBeenLastCalledWith(
    { verificationCode: '123456', password: 'Secret456', confirmation: 'Secret456' },
    'Secret123',
  );
  expect(session.signOut).toHaveBeenCalledOnce();
  holder.dispose();
});

const asking = () => {
  const { requests } = newPassword('password-reset');
  return { requests, holder: new RequestCodeHolder({ flow: 'password-reset', user: undefined, requests, navigation, log }) };
};
const sendCode = { type: 'RequestVerificationCodeEvent', provider: 'phone', login: '447700900123', phoneCountryId: 826 } as const;

it('sends the code to the chosen contact and goes on only when it was sent', async () => {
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

it('stays where the person went while the code was on its way', async () => {
  const { holder } = asking();
  const sending = holder.add(sendCode);
  holder.dispose();
  await sending;
  expect(navigation.push).not.toHaveBeenCalled();
});

it('writes no secret into the log', async () => {
  const signIn = login(async () => undefined);
  await signIn.add(signInEvent);
  const contact = { provider: 'email', phone: '7700900123', countryIso: 'GB', email: 'alex@example.com' } as const;
  await signIn.add({ type: 'ForgotPasswordLoginEvent', contact });
  await type(unlocking('standard', false).holder, '987654');
  await settingUp('standard').typeCode('987654987654');
  await asking().holder.add(sendCode);
  const { holder } = newPassword('password-reset');
  await holder.add({ type: 'SubmitEvent', ...passwords });
  const written = entries.map(({ message, error }) => `${message} ${error}`).join('\n');
  expect(written).toContain('SubmitLoginEvent');
  expect(written).toContain('DigitPushedAccessCodeSetupEvent');
  expect(written).not.toMatch(/Secret|7700900123|alex@|987654|123456|digit: \d/);
  holder.dispose();
});
