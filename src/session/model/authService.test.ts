import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { CallFailure } from '../../backend/http/callFailure';
import {
  HttpsException,
  NetworkUnavailableFailure,
  RefreshTokenException,
  RequestCanceledException,
  RequestRateLimitException,
  ResponseTransformException,
} from '../../backend/http/failures';
import { SignOutHooks } from '../../core/signOutHooks';
import { fakeStorage } from '../../testing/fakeStorage';
import { silentLog as log } from '../../testing/silentLog';
import { AccessCodeAttempts } from './accessCodeAttempts';
import { AccessCodeStore, accessCodeKey } from './accessCodeStore';
import { AccessLock } from './accessLock';
import { AuthService, activeAccountKey, type SessionParts } from './authService';
import type { SealKey } from './sealed';
import { SecretStore } from './secretStore';
import { NotConfirmedFailure, SessionEndedFailure, UserNotFoundException, WrongPasswordException } from './sessionFailures';
import type { SessionMessage } from './sessionTabs';
import { tokensKey } from './tokenKeeper';
import type { DeviceToken, TokenPair } from './tokens';
import type { User } from './user';

const minute = 60_000;
const token = (name: string, owner = 'alex'): string => `${name}.${btoa(JSON.stringify({ sub: owner }))}.x`;
const pair = (name: string, lifetime = 5 * minute, owner = 'alex'): TokenPair => ({
  accessToken: token(name, owner),
  accessTokenExpiry: new Date(Date.now() + lifetime),
  refreshToken: `refresh-${name}`,
  refreshTokenExpiry: new Date(Date.now() + 60 * minute),
});

/** A browser: the storage that its tabs share, and a broker that counts calls. */
class Browser {
  readonly disk = new Map<string, string>();
  isFull = false;
  readonly channels: Subject<SessionMessage>[] = [];
  readonly refreshed: string[] = [];
  readonly calls: string[] = [];
  credential: SealKey | undefined;
  hasDeviceKey = true;
  refresh = async (old: TokenPair): Promise<TokenPair> => pair(`after-${old.refreshToken}`);
  signInDevice = async (): Promise<DeviceToken> => ({ accessToken: 'device', accessTokenExpiry: new Date(Date.now() + 60 * minute) });
  signIn = async (login: string): Promise<TokenPair> => pair(`${login}-1`, 5 * minute, login);
  readonly #locks = new Map<string, Promise<unknown>>();

  tab(parts: Partial<SessionParts> = {}): AuthService {
    const messages = new Subject<SessionMessage>();
    this.channels.push(messages);
    const secrets = new SecretStore(
      {
        read: async (key) => this.disk.get(key),
        write: async (key, value) => {
          if (this.isFull) throw new DOMException('', 'QuotaExceededError');
          this.disk.set(key, value);
        },
        remove: async (key) => void this.disk.delete(key),
      },
      log,
    );
    const exclusively = <Result>(lock: string, run: () => Promise<Result>): Promise<Result> => {
      const result = (this.#locks.get(lock) ?? Promise.resolve()).then(run);
      this.#locks.set(
        lock,
        result.catch(() => undefined),
      );
      return result;
    };
    return new AuthService({
      signOutHooks: new SignOutHooks(),
      requests: {
        signInDevice: () => this.signInDevice(),
        signIn: (login) => this.signIn(login),
        refresh: async (old) => {
          this.refreshed.push(old.refreshToken);
          return this.refresh(old);
        },
        linkDevice: async () => void this.calls.push('link'),
        unlinkDevice: async () => void this.calls.push('unlink'),
      },
      secrets,
      lock: new AccessLock(
        new AccessCodeStore(secrets, { sign: async (secret) => secret, canSignAgain: async () => this.hasDeviceKey }),
        new AccessCodeAttempts(secrets),
        {
          isAvailable: async () => true,
          isEnrolled: async () => true,
          enrol: async (key) => {
            this.credential = key;
            return { entry: 'credential', isWeak: false };
          },
          open: async () => this.credential,
        },
        secrets,
        { exclusively },
      ),
      tabs: {
        messages,
        post: (message) => {
          for (const channel of this.channels) if (channel !== messages) channel.next(message);
        },
        exclusively,
      },
      users: () => ({
        refresh: async () => ({ id: 'alex' }) as User,
        forget: () => void this.calls.push('forget'),
      }),
      log,
      ...parts,
    });
  }

  async signedInTab(parts?: Partial<SessionParts>): Promise<AuthService> {
    const tab = this.tab(parts);
    await tab.ready;
    await tab.signIn('alex', 'Secret123');
    await tab.setCode('123456');
    await tab.open();
    return tab;
  }
}

let browser: Browser;
beforeEach(() => {
  // Without Web Crypto secrets are readable, and operations do not depend on other threads.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  browser = new Browser();
});
afterEach(() => void vi.unstubAllGlobals());

const held = () => {
  let release: () => void = () => undefined;
  const gate = new Promise<void>((resolve) => {
    release = resolve;
  });
  return { gate, release: () => release() };
};

/** A tab whose token refresh waits until `release`. */
const renewing = async () => {
  const { gate, release } = held();
  const tab = await browser.signedInTab();
  tab.expire((await tab.userToken()) ?? '');
  browser.refresh = async () => {
    await gate;
    return pair('late');
  };
  const late = tab.userToken();
  await vi.waitFor(() => expect(browser.refreshed).toHaveLength(1));
  return { tab, late, release };
};

describe('signing in', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('retries for a user who was just registered, but not for an unknown one', async () => {
    const signIn = vi
      .fn(browser.signIn)
      .mockRejectedValueOnce(new WrongPasswordException({ status: 401 }))
      .mockRejectedValueOnce(new HttpsException({ status: 503 }))
      .mockResolvedValueOnce(pair('alex-1'))
      .mockRejectedValue(new UserNotFoundException({ status: 404 }));
    browser.signIn = signIn;
    const tab = browser.tab();
    const signingIn = tab.signIn('alex', 'Secret123', { retries: 10 });
    await vi.runAllTimersAsync();
    await signingIn;
    expect(tab.status.value).toBe('locked');
    await expect(tab.signIn('sam', 'Secret123', { retries: 10 })).rejects.toThrow(UserNotFoundException);
    expect(signIn).toHaveBeenCalledTimes(4);
  });
});

it('a sign-in is dropped when the user has left its form', async () => {
  const tab = browser.tab();
  await tab.ready;
  await expect(tab.signIn('alex', 'Secret123', { signal: AbortSignal.abort() })).rejects.toThrow(RequestCanceledException);
  expect(tab.status.value).toBe('signedOut');
});

describe('unlocking', () => {
  it('authorizes only when the code is set and the user is loaded', async () => {
    const refresh = vi
      .fn<() => Promise<User>>()
      .mockRejectedValueOnce(new NetworkUnavailableFailure())
      .mockResolvedValue({ id: 'alex' } as User);
    const tab = browser.tab({ users: () => ({ refresh, forget: () => undefined }) });
    await tab.ready;
    await tab.signIn('alex', 'Secret123');
    expect(browser.disk.has(tokensKey)).toBe(false);
    await expect(tab.open()).rejects.toThrow(NotConfirmedFailure);
    await tab.setCode('123456');
    await expect(tab.open()).rejects.toThrow(NetworkUnavailableFailure);
    expect(tab.status.value).toBe('locked');
    await tab.open();
    expect(tab.status.value).toBe('authorized');
  });

  it.each<[string, () => Promise<User>]>([
    ['fails', () => Promise.reject(new HttpsException({ status: 500 }))],
    ['hangs', () => new Promise(() => undefined)],
  ])('opens the app also if the request for the user %s, and repeats it', async (_, first) => {
    const tab = await browser.signedInTab();
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const refresh = vi.fn(first);
    const next = browser.tab({ users: () => ({ refresh, forget: () => undefined }) });
    expect(tab.status.value).toBe('authorized');
    await next.ready;
    const unlocked = next.unlock('123456');
    await vi.advanceTimersByTimeAsync(3_000);
    expect([await unlocked, next.status.value]).toEqual([true, 'authorized']);
    await vi.advanceTimersByTimeAsync(2_000);
    expect(refresh.mock.calls.length).toBeGreaterThan(1);
    await next.signOut();
    vi.useRealTimers();
  });

  it('asks a returning user for the code, which cannot be replaced instead', async () => {
    await browser.signedInTab();
    const later = browser.tab();
    await later.ready;
    expect(later.facts).toMatchObject({ status: 'locked', hasCode: true, isUnlocked: false });
    await expect(later.setCode('000000')).rejects.toThrow(NotConfirmedFailure);
    await expect(later.open()).rejects.toThrow(NotConfirmedFailure);
    expect(await later.unlock('000000')).toBe(false);
    expect(await later.unlock('123456')).toBe(true);
    expect(later.status.value).toBe('authorized');
  });

  it('allows one change per confirmation', async () => {
    const tab = await browser.signedInTab();
    await expect(tab.setCode('111111')).rejects.toThrow(NotConfirmedFailure);
    expect(await tab.lock.confirm('999999', 'change-pin-code')).toBe(false);
    expect(await tab.lock.confirm('123456', 'change-pin-code')).toBe(true);
    await expect(tab.lock.enrolBiometrics()).rejects.toThrow(NotConfirmedFailure);
    await tab.setCode('111111');
    await expect(tab.setCode('222222')).rejects.toThrow(NotConfirmedFailure);
  });

  it('disables biometrics by the code alone, also when the device has lost the credential', async () => {
    const tab = await browser.signedInTab();
    await tab.lock.setBiometrics(await tab.lock.enrolBiometrics());
    browser.credential = undefined;
    expect(await tab.unlockWithBiometrics()).toBe(false);
    await tab.lock.confirm('123456', 'set-biometrics');
    await tab.lock.setBiometrics(undefined);
    expect(tab.lock.isBiometricUsed$.value).toBe(false);
  });

  it('finds the session on a slow device', async () => {
    vi.useFakeTimers();
    await browser.signedInTab();
    const { gate, release } = held();
    const read = browser.disk.get.bind(browser.disk);
    vi.spyOn(browser.disk, 'get').mockImplementation((key) => gate.then(() => read(key)) as never);
    const later = browser.tab();
    await vi.advanceTimersByTimeAsync(2_500);
    expect(later.status.value).toBe('signedOut');
    release();
    await vi.advanceTimersByTimeAsync(0);
    expect(later.status.value).toBe('locked');
    vi.useRealTimers();
  });

  it('finds the session after a failure of the storage that passes', async () => {
    vi.useFakeTimers();
    await browser.signedInTab();
    const broken = vi.spyOn(browser.disk, 'get').mockImplementation(() => {
      throw new Error('The database is blocked');
    });
    const later = browser.tab();
    await vi.advanceTimersByTimeAsync(1_000);
    broken.mockRestore();
    await vi.advanceTimersByTimeAsync(5_000);
    expect(later.status.value).toBe('locked');
    vi.useRealTimers();
  });

  it('keeps the latest tokens, also when they were refreshed while the first ones were being saved', async () => {
    const { gate, release } = held();
    const { disk } = browser;
    const secrets = new SecretStore(
      {
        read: async (key) => disk.get(key),
        write: (key, value) => gate.then(() => void disk.set(key, value)),
        remove: async (key) => void disk.delete(key),
      },
      log,
    );
    const tab = browser.tab({ secrets });
    await tab.signIn('alex', 'Secret123');
    const setting = tab.setCode('123456');
    tab.expire((await tab.userToken()) ?? '');
    const renewed = await tab.userToken();
    release();
    await setting;
    expect(disk.get(tokensKey)).toContain(renewed);
  });

  it('lets a user with full storage in until the app closes, and the next one too', async () => {
    vi.spyOn(browser.disk, 'set').mockImplementation(() => {
      throw new DOMException('No space', 'QuotaExceededError');
    });
    const tab = await browser.signedInTab();
    tab.expire((await tab.userToken()) ?? '');
    expect(await tab.userToken()).toContain('after-refresh-alex-1');
    expect(await tab.lock.confirm('999999', 'change-pin-code')).toBe(false);
    expect(await tab.lock.confirm('123456', 'change-pin-code')).toBe(true);
    expect(browser.disk.size).toBe(0);
    const later = await browser.signedInTab();
    await vi.waitFor(() => expect(tab.facts).toMatchObject({ status: 'signedOut', hasCode: false }));
    expect(later.status.value).toBe('authorized');
  });

  it('stores the session of a user with full storage as soon as there is space', async () => {
    const full = vi.spyOn(browser.disk, 'set').mockImplementation(() => {
      throw new DOMException('No space', 'QuotaExceededError');
    });
    const tab = await browser.signedInTab();
    full.mockRestore();
    tab.expire((await tab.userToken()) ?? '');
    await tab.userToken();
    const later = browser.tab();
    await later.ready;
    expect(await later.unlock('123456')).toBe(true);
  });

  it('ignores tokens stored without an access code, but the tab that uses them goes on', async () => {
    const tab = await browser.signedInTab();
    browser.disk.delete(accessCodeKey);
    const later = browser.tab();
    await later.ready;
    expect(later.status.value).toBe('signedOut');
    tab.expire((await tab.userToken()) ?? '');
    expect(await tab.userToken()).toBe(token('after-refresh-alex-1'));
  });
});

describe('wrong codes', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('cause growing lockouts that survive a reload, until the right one', async () => {
    await browser.signedInTab();
    const type = async (code: string): Promise<readonly [isRight: boolean, pause: number]> => {
      const tab = browser.tab();
      return [await tab.unlock(code), await tab.lock.pauseLeft()];
    };
    for (let i = 0; i < 4; i++) expect(await type('000000')).toEqual([false, 0]);
    expect(await type('000000')).toEqual([false, 30_000]);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(await type('123456')).toEqual([false, 10_000]);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await type('000000')).toEqual([false, 60_000]);
    // Setting the clock back gains no attempts, and setting it right again loses none.
    vi.setSystemTime(Date.now() - 86_400_000);
    expect(await type('123456')).toEqual([false, 60_000]);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await type('123456')).toEqual([true, 0]);
    expect(await type('000000')).toEqual([false, 0]);
  });

  it('also count across reloads on a full phone', async () => {
    vi.stubGlobal('localStorage', fakeStorage());
    await browser.signedInTab();
    browser.isFull = true;
    for (let i = 0; i < 5; i++) expect(await browser.tab().unlock('000000')).toBe(false);
    expect(await browser.tab().unlock('123456')).toBe(false);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(await browser.tab().unlock('123456')).toBe(true);
  });
});

it('ten wrong codes in a row end the session, also those typed in several tabs at once or after the clock was set forward', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await browser.signedInTab();
  const tabs = [browser.tab(), browser.tab()] as const;
  await Promise.all(tabs.map(({ ready }) => ready));
  const said = vi.fn();
  tabs[0].forcedSignOuts.subscribe(({ name }) => said(name));
  // From the fifth on there are pauses, in which one of the two does not count.
  for (let round = 0; round < 8; round++) {
    expect(tabs.map(({ status }) => status.value)).toEqual(['locked', 'locked']);
    expect(await Promise.all([tabs[0].unlock('000000'), tabs[1].unlock('111111')])).toEqual([false, false]);
    vi.setSystemTime(Date.now() + 3_600_000);
  }
  await vi.waitFor(() => expect(tabs.map(({ status }) => status.value)).toEqual(['signedOut', 'signedOut']));
  expect(said).toHaveBeenCalledExactlyOnceWith('TooManyCodesFailure');
  expect(browser.disk.has(tokensKey)).toBe(false);
  vi.useRealTimers();
});

describe('tokens', () => {
  it('are refreshed once for all callers and all tabs', async () => {
    const first = await browser.signedInTab();
    const second = browser.tab();
    await second.unlock('123456');
    const before = await first.userToken();
    first.expire(before ?? '');
    const tokens = await Promise.all([first.userToken(), first.userToken(), second.userToken(), second.deviceToken()]);
    expect(new Set(tokens).size).toBe(1);
    expect(browser.refreshed).toEqual(['refresh-alex-1']);
  });

  it('stay when an older one is rejected late', async () => {
    const tab = await browser.signedInTab();
    const old = (await tab.userToken()) ?? '';
    tab.expire(old);
    await tab.userToken();
    tab.expire(old);
    await tab.userToken();
    expect(browser.refreshed).toHaveLength(1);
  });

  it('survive every failure except a rejection, which ends the session with a reason in all tabs', async () => {
    const tab = await browser.signedInTab();
    const other = browser.tab();
    await other.unlock('123456');
    const said = vi.fn();
    for (const each of [tab, other]) each.forcedSignOuts.subscribe(said);
    // Takes over the tokens that the other tab has refreshed.
    tab.expire((await tab.userToken()) ?? '');
    tab.expire((await tab.userToken()) ?? '');
    for (const failure of [
      new NetworkUnavailableFailure(),
      new HttpsException({ status: 503 }),
      new RequestRateLimitException({ status: 400 }),
      new ResponseTransformException({ status: 200 }),
    ]) {
      browser.refresh = () => Promise.reject(failure);
      await expect(tab.userToken()).rejects.toBe(failure);
    }
    expect([tab.status.value, browser.disk.has(tokensKey), browser.disk.has(accessCodeKey)]).toEqual(['authorized', true, true]);
    browser.refresh = () => Promise.reject(new RefreshTokenException({ status: 401 }));
    await expect(tab.userToken()).rejects.toThrow(RefreshTokenException);
    await vi.waitFor(() => expect(said).toHaveBeenCalledTimes(2));
    expect([tab.status.value, other.status.value]).toEqual(['signedOut', 'signedOut']);
    expect(browser.calls).not.toContain('unlink');
  });

  it('are those of another tab if it was faster', async () => {
    const tab = await browser.signedInTab();
    const old = browser.disk.get(tokensKey) ?? '';
    const other = browser.tab();
    await other.unlock('123456');
    const newest = await other.userToken();
    const stored = browser.disk.get(tokensKey) ?? '';
    browser.disk.set(tokensKey, old);
    tab.expire((await tab.userToken()) ?? '');
    browser.refresh = async () => {
      browser.disk.set(tokensKey, stored);
      throw new RefreshTokenException({ status: 401 });
    };
    expect(await tab.userToken()).toBe(newest);
  });

  it('are requested again at once if the response is lost', async () => {
    const tab = await browser.signedInTab();
    tab.expire((await tab.userToken()) ?? '');
    const refresh = browser.refresh;
    browser.refresh = async () => {
      browser.refresh = refresh;
      throw new HttpsException({ cause: new CallFailure('timeout') });
    };
    expect(await tab.userToken()).toBe(token('after-refresh-alex-1'));
    expect(browser.refreshed).toEqual(['refresh-alex-1', 'refresh-alex-1']);
  });

  it('are stored again if the phone has deleted the data of the open app', async () => {
    const tab = await browser.signedInTab();
    browser.disk.clear();
    tab.expire((await tab.userToken()) ?? '');
    expect(await tab.userToken()).toBe(token('after-refresh-alex-1'));
    expect([tab.status.value, browser.disk.has(tokensKey)]).toEqual(['authorized', true]);
  });

  it.each<[string, () => unknown]>([
    [
      'of an earlier version, which could be read without the access code',
      () => browser.disk.set(tokensKey, JSON.stringify(pair('old'))).set(accessCodeKey, '{"v":1}'),
    ],
    [
      'that no access code opens, because the device has lost its key',
      () => {
        browser.hasDeviceKey = false;
      },
    ],
    [
      'of a session after which the user has set another code, although the database failed then',
      async () => {
        vi.stubGlobal('localStorage', fakeStorage());
        vi.useFakeTimers({ now: Date.now() + minute, toFake: ['Date'] });
        await new Browser().signedInTab();
        vi.useRealTimers();
      },
    ],
  ])('%s, are deleted, and the user is told', async (_, damage) => {
    await browser.signedInTab();
    await damage();
    const tab = browser.tab();
    await tab.ready;
    expect([tab.facts, browser.disk.has(tokensKey)]).toMatchObject([{ status: 'signedOut', hasCode: false }, false]);
    const said = vi.fn();
    tab.forcedSignOuts.subscribe(said);
    expect(said).toHaveBeenCalledWith(expect.any(SessionEndedFailure));
  });

  it('stay in use while a new password ends the session, because only they bring a lost response', async () => {
    const tab = await browser.signedInTab();
    const before = (await tab.userToken()) ?? '';
    await tab.endBy(async () => {
      tab.expire(before);
      expect(await tab.userToken()).toBe(before);
    });
    expect(tab.status.value).toBe('signedOut');
    expect([browser.refreshed, browser.calls]).toEqual([[], ['link', 'forget']]);
  });

  it('that arrive after a sign-out are dropped', async () => {
    const { tab, late, release } = await renewing();
    await tab.signOut();
    release();
    expect(await late).toBeUndefined();
    expect(browser.disk.has(tokensKey)).toBe(false);
    expect(tab.status.value).toBe('signedOut');
  });

  it('are not stored if the user signs out while they are being encrypted', async () => {
    vi.unstubAllGlobals();
    const { tab, late, release } = await renewing();
    const { gate, release: encrypt } = held();
    const start = vi.spyOn(crypto.subtle, 'encrypt').mockImplementation(async () => {
      await gate;
      return new ArrayBuffer(1);
    });
    release();
    await vi.waitFor(() => expect(start).toHaveBeenCalled());
    await tab.signOut();
    encrypt();
    await late;
    start.mockRestore();
    expect(browser.disk.has(tokensKey)).toBe(false);
  });
});

describe('a token requested before another user signs in', () => {
  it('is not the one of that user', async () => {
    const { tab, late, release } = await renewing();
    await tab.signOut();
    await tab.signIn('sam', 'Secret123');
    release();
    expect(await late).toBeUndefined();
    expect(await tab.userToken()).toBe(token('sam-1', 'sam'));
  });

  it('is the new user’s if any token will do', async () => {
    const { gate, release } = held();
    browser.signInDevice = async () => {
      await gate;
      return pair('device');
    };
    const tab = browser.tab();
    await tab.ready;
    const waiting = tab.deviceToken();
    await tab.signIn('sam', 'Secret123');
    release();
    expect(await waiting).toBe(token('sam-1', 'sam'));
  });
});

describe('signing out', () => {
  it('runs every step despite failures, and leaves no data', async () => {
    const fail = (): never => {
      throw new Error('broken');
    };
    const signOutHooks = new SignOutHooks();
    const tab = await browser.signedInTab({
      users: () => ({ refresh: async () => ({ id: 'alex' }) as User, forget: fail }),
      signOutHooks,
    });
    browser.disk.set(activeAccountKey, '1001');
    const after = vi.fn();
    signOutHooks.add(fail);
    signOutHooks.add(after);
    await Promise.all([tab.signOut(), tab.signOut()]);
    expect(after).toHaveBeenCalledOnce();
    expect(browser.calls).toEqual(['link', 'unlink']);
    expect([...browser.disk]).toEqual([['secureStorageBiometricIsUsedKey', 'false']]);
    expect(await tab.userToken()).toBeUndefined();
    expect(await tab.deviceToken()).toBe('device');
  });

  it('in one tab ends the session of the others without a request', async () => {
    const first = await browser.signedInTab();
    const second = browser.tab();
    await second.unlock('123456');
    browser.calls.length = 0;
    await first.signOut();
    await vi.waitFor(() => expect(second.status.value).toBe('signedOut'));
    expect(browser.calls.filter((call) => call === 'unlink')).toHaveLength(1);
  });

  it('cancels the comparison of a code at any moment', async () => {
    const endings = new Set<unknown>();
    for (let moment = 0; moment < 120; moment++) {
      browser = new Browser();
      await browser.signedInTab();
      const tab = browser.tab();
      await tab.ready;
      const opening = tab.unlock('123456').catch((error: Error) => error.name);
      for (let step = 0; step < moment; step++) await undefined;
      await tab.signOut();
      endings.add(await opening);
      expect(tab.status.value).toBe('signedOut');
    }
    expect([...endings].sort()).toEqual(['SessionEndedFailure', true]);
  });

  it('cancels the setting of a code', async () => {
    const tab = browser.tab();
    await tab.ready;
    await tab.signIn('alex', 'Secret123');
    const setting = tab.setCode('123456');
    await tab.signOut();
    await expect(setting).rejects.toThrow(SessionEndedFailure);
    expect(browser.disk.has(accessCodeKey)).toBe(false);
    expect(browser.disk.has(tokensKey)).toBe(false);
  });
});

it('ends the session of the other tabs when a user signs in, whose code never unlocks the previous one', async () => {
  const asleep = await browser.signedInTab();
  const [heard, missed] = [browser.tab(), browser.tab()];
  await Promise.all([heard.ready, missed.ready]);
  const another = browser.tab();
  browser.channels.splice(2, 1);
  browser.channels.shift();
  await another.signIn('sam', 'Secret123');
  await vi.waitFor(() => expect(heard.status.value).toBe('signedOut'));
  await another.setCode('111111');
  asleep.expire((await asleep.userToken()) ?? '');
  expect(await asleep.userToken()).toBeUndefined();
  expect(missed.status.value).toBe('locked');
  expect(await missed.unlock('123456')).toBe(false);
  expect(await missed.unlock('111111')).toBe(true);
  await missed.userToken();
  expect(browser.refreshed).toEqual(['refresh-sam-1']);
});

it('locks the other tabs when another user signs in', async () => {
  const first = await browser.signedInTab();
  const second = browser.tab();
  await second.unlock('123456');
  browser.channels[0]?.next({ type: 'signed-in', userId: 'somebody else' });
  await vi.waitFor(() => expect(first.facts).toMatchObject({ status: 'locked', isUnlocked: false }));
  expect(second.status.value).toBe('authorized');
});
