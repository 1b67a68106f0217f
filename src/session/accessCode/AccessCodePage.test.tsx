// @vitest-environment happy-dom
import { act } from 'react';
import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Connectivity } from '../../backend/http/connectivity';
import { HttpsException, NetworkUnavailableFailure } from '../../backend/http/failures';
import { delay } from '../../core/async/delay';
import { Container } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { toasts } from '../../design/feedback/toasts';
import { Analytics } from '../../platform/analytics/analytics';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { keptLog } from '../../testing/keptLog';
import { showPage } from '../../testing/showPage';
import { AuthService } from '../model/authService';
import { AccessCodeConfirmationPage, AccessCodePage } from './AccessCodePage';
import { AccessCodeSetupPage } from './AccessCodeSetupPage';

const { log, entries } = keptLog();
const analytics = { logEvent: vi.fn() };
const navigation = fakeNavigation();
const session = {
  unlock: vi.fn(),
  open: vi.fn(),
  setCode: vi.fn(),
  signOut: vi.fn(),
  lock: {
    confirm: vi.fn(),
    endPermit: vi.fn(),
    pauseLeft: vi.fn(),
    canOpenWithBiometrics: async () => false,
    canUseBiometrics: async () => false,
    isPresentCode: async (code: string) => code === '123456',
  },
};
let isOnline$: BehaviorSubject<boolean>;
let leave: () => void;

async function open(page: React.ReactNode): Promise<void> {
  const container = new Container();
  container.singleton(AuthService, () => session as unknown as AuthService);
  container.singleton(AppConfiguration, () => new AppConfiguration({}));
  container.singleton(Connectivity, () => ({ isOnline$ }) as unknown as Connectivity);
  container.singleton(NavigationKey, () => navigation);
  container.singleton(Analytics, () => analytics as unknown as Analytics);
  container.singleton(Loggers, () => ({ get: () => log }) as unknown as Loggers);
  leave = await showPage(page, container);
}

const wait = (milliseconds: number): Promise<unknown> => act(() => vi.advanceTimersByTimeAsync(milliseconds));

/** `<` deletes, and at a space the user pauses before the next code. */
async function type(keys: string): Promise<void> {
  for (const key of keys) {
    if (key === ' ') await wait(600);
    else await act(async () => document.dispatchEvent(new KeyboardEvent('keydown', { key: key === '<' ? 'Backspace' : key })));
  }
}

/** How many digits of each code are typed, and the message below. */
const seen = (): readonly string[] => [
  ...[...document.querySelectorAll('[role=progressbar]')].map((code) => code.getAttribute('aria-valuenow') ?? ''),
  document.querySelector('[role=alert]')?.textContent ?? '',
];

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  isOnline$ = new BehaviorSubject(true);
  session.open.mockResolvedValue(undefined);
  session.lock.pauseLeft.mockResolvedValue(0);
});
afterEach(async () => {
  leave();
  // The title of a page gets the focus two frames after it has opened.
  await vi.advanceTimersByTimeAsync(50);
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
  expect(JSON.stringify(entries)).toContain('CodeEntered');
  expect(JSON.stringify(entries)).not.toMatch(/\b\d{6}\b/);
});

it('clears a wrong code and accepts a new one', async () => {
  session.unlock.mockResolvedValue(false);
  await open(<AccessCodePage />);
  await type('123456');
  expect(seen()).toEqual(['6', 'Incorrect, try again']);
  await wait(600);
  expect(seen()).toEqual(['0', 'Incorrect, try again']);
  await type('1');
  // Keys for another field, as in the support chat.
  const field = document.body.appendChild(document.createElement('input'));
  field.dispatchEvent(new KeyboardEvent('keydown', { key: '2', bubbles: true }));
  field.remove();
  expect(seen()).toEqual(['1', '']);
  expect(session.unlock).toHaveBeenCalledExactlyOnceWith('123456');
});

it.each([
  ['while the wrong one is checked', 1000],
  ['while the wrong one is shown', 200],
])('accepts a new code that begins %s', async (_, checkTime) => {
  session.unlock.mockImplementation(async (code: string) => {
    await delay(checkTime);
    return code === '222222';
  });
  await open(<AccessCodePage />);
  await type('111111 ');
  const key = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === '2');
  for (let digit = 0; digit < 6; digit++) {
    await act(async () => key?.dispatchEvent(new PointerEvent('pointerdown', { isPrimary: true, bubbles: true })));
    await wait(150);
  }
  await wait(2 * checkTime);
  expect(session.unlock.mock.calls).toEqual([['111111'], ['222222']]);
  expect(analytics.logEvent).toHaveBeenCalledOnce();
});

it('accepts the right code after a doubled digit', async () => {
  session.unlock.mockImplementation(async (code: string) => code === '428913');
  await open(<AccessCodePage />);
  await type('4228913');
  expect(seen()).toEqual(['6', 'Incorrect, try again']);
  await type(' 428913');
  expect(session.unlock.mock.calls).toEqual([['422891'], ['428913']]);
  expect(analytics.logEvent).toHaveBeenCalledOnce();
});

it('accepts the right code after a slow finger has doubled a digit', async () => {
  session.unlock.mockImplementation(async (code: string) => code === '428913');
  await open(<AccessCodePage />);
  const typeSlowly = async (keys: string) => {
    for (const key of keys) {
      await wait(800);
      await type(key);
    }
  };
  await typeSlowly('42');
  await type('2');
  await typeSlowly('8913');
  await wait(1500);
  await typeSlowly('428913');
  expect(analytics.logEvent).toHaveBeenCalledOnce();
});

it('accepts the code again after the unlocking failed', async () => {
  const fail = vi.spyOn(toasts, 'fail');
  const failure = new HttpsException({ status: 503 });
  session.unlock.mockRejectedValueOnce(failure).mockResolvedValue(true);
  await open(<AccessCodePage />);
  await type('123456');
  expect(fail).toHaveBeenCalledExactlyOnceWith(failure);
  expect(seen()).toEqual(['0', '']);
  await type(' 123456');
  expect(analytics.logEvent).toHaveBeenCalledExactlyOnceWith('application_unlocked', { unlock_type: 'pin' });
});

it('retries automatically when the right code was typed offline and the network returns', async () => {
  isOnline$.next(false);
  session.unlock.mockRejectedValueOnce(new NetworkUnavailableFailure());
  session.open.mockImplementationOnce(async () => {
    isOnline$.next(false);
    throw new NetworkUnavailableFailure();
  });
  await open(<AccessCodePage />);
  await type('1234567');
  expect(document.querySelector('[role=status]')?.textContent).toBe('Accepted. The app opens as soon as there is a connection.');
  for (const isThere of [true, false, true]) {
    expect(analytics.logEvent).not.toHaveBeenCalled();
    isOnline$.next(isThere);
    await wait(0);
  }
  expect([session.unlock, session.open].map((call) => call.mock.calls.length)).toEqual([1, 2]);
  expect(analytics.logEvent).toHaveBeenCalledOnce();
});

it('retries at once when the network returned before its loss was reported', async () => {
  session.unlock.mockRejectedValueOnce(new NetworkUnavailableFailure());
  await open(<AccessCodePage />);
  await type('123456');
  await wait(0);
  expect(session.open).toHaveBeenCalledOnce();
  expect(analytics.logEvent).toHaveBeenCalledOnce();
});

it('accepts no code during a lockout, and counts it down', async () => {
  session.unlock.mockImplementation(async () => {
    session.lock.pauseLeft.mockResolvedValue(2000);
    return false;
  });
  await open(<AccessCodePage />);
  await type('000000');
  await wait(600);
  await type('1');
  expect(seen()).toEqual(['0', 'Too many wrong codes. Please wait.']);
  expect(document.querySelector('[role=timer]')?.textContent).toBe('00:02');
  session.lock.pauseLeft.mockResolvedValue(0);
  await wait(1000);
  await type('1');
  expect(seen()).toEqual(['1', '']);
});

it('requires the old code before a change, and can be left without signing out', async () => {
  session.lock.confirm.mockResolvedValue(true);
  await open(
    <AccessCodeConfirmationPage params={{ behavior: 'change-pin-code', requestedBiometricsSetEnable: undefined }} extra={undefined} />,
  );
  await type('123456');
  expect(session.lock.confirm).toHaveBeenCalledWith('123456', 'change-pin-code');
  expect(navigation.replace).toHaveBeenCalledWith('/access-code-setup?behavior=change-pin-code');
  await act(async () => [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'EXIT')?.click());
  expect(navigation.pop).toHaveBeenCalledOnce();
  expect(session.signOut).not.toHaveBeenCalled();
});

it('does not open the change when the user went back during the comparison', async () => {
  session.lock.confirm.mockImplementation(async () => {
    await delay(100);
    return true;
  });
  await open(
    <AccessCodeConfirmationPage params={{ behavior: 'change-pin-code', requestedBiometricsSetEnable: undefined }} extra={undefined} />,
  );
  await type('123456');
  leave();
  await wait(100);
  expect(navigation.replace).not.toHaveBeenCalled();
  expect(session.lock.endPermit).toHaveBeenCalledOnce();
});

it('sets a repeated code and opens the app', async () => {
  await open(<AccessCodeSetupPage params={{ behavior: 'standard', requestedBiometricsSetEnable: undefined }} extra={undefined} />);
  await type('123456123457');
  expect(seen()).toEqual(['6', '6', 'Incorrect, try again']);
  await type(' 8');
  expect(seen()).toEqual(['1', '0', '']);
  expect(session.setCode).not.toHaveBeenCalled();
  await type('<123456123457<6');
  expect(session.setCode).toHaveBeenCalledExactlyOnceWith('123456');
  expect(session.open).toHaveBeenCalledOnce();
  expect(analytics.logEvent.mock.calls).toEqual([['set_unlock_pin'], ['log_in_success']]);
});

it('sets the repeated code after a doubled digit in the first entry', async () => {
  await open(<AccessCodeSetupPage params={{ behavior: 'standard', requestedBiometricsSetEnable: undefined }} extra={undefined} />);
  await type('4228913 428913');
  expect(seen()).toEqual(['6', '6', 'Incorrect, try again']);
  await type(' 428913 428913');
  expect(session.setCode).toHaveBeenCalledExactlyOnceWith('428913');
});

it('rejects the old code as the new one', async () => {
  await open(<AccessCodeSetupPage params={{ behavior: 'change-pin-code', requestedBiometricsSetEnable: undefined }} extra={undefined} />);
  await type('1234561');
  expect(seen()).toEqual(['6', '0', 'You cannot set your old access code']);
  await type('<7123457');
  expect(session.setCode).toHaveBeenCalledWith('123457');
  expect(navigation.replace).toHaveBeenCalledWith('/access-code-setup-success', expect.anything());
  expect(session.lock.endPermit).not.toHaveBeenCalled();
  leave();
  await wait(0);
  expect(session.lock.endPermit).toHaveBeenCalled();
});

it('rejects the old code also when it is repeated before the comparison has finished', async () => {
  const compare = vi.spyOn(session.lock, 'isPresentCode').mockImplementation(() => delay(100).then(() => true));
  await open(<AccessCodeSetupPage params={{ behavior: 'change-pin-code', requestedBiometricsSetEnable: undefined }} extra={undefined} />);
  await type('123456123456');
  await wait(100);
  compare.mockRestore();
  expect(session.setCode).not.toHaveBeenCalled();
  expect(seen()).toEqual(['6', '0', 'You cannot set your old access code']);
});
