import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { busy } from '../../design/page/busy';
import { readUser, type User } from '../../session/model/user';
import { silentLog } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import type { IdentityCheckSession } from './identityCheck';
import { KYCService } from './kycService';

const signed = { data: { inspectionId: 'insp-1', more: 1 }, timestamp: '1', signature: 'c2ln' };
const unsupported = { errors: { '': { code: 'requested_verification_not_supported_error_code' } } };

/** `statuses`: the user's status before and after the check; `press`: their choice on its screen. */
function open({
  statuses = [0, 1],
  inspectionType = 1,
  isSigned = true,
  press = async (_: IdentityCheckSession): Promise<boolean> => true,
  inspections = (): Response | Promise<Response> => json(signed),
} = {}) {
  const user = (statusNumber = 0): User => readUser({ id: '1', isSigned, countryId: 826, statusNumber, inspectionType });
  const users = {
    user: new BehaviorSubject<User | undefined>(user(statuses[0])),
    refresh: vi.fn(async () => {
      users.user.next(user(statuses[1]));
      return user(statuses[1]);
    }),
  };
  const { client, fetched } = testClient((url) =>
    url.includes('sumsub') ? json({ accessToken: `idt-${fetched.mock.calls.length}` }) : inspections(),
  );
  const countries = { load: async () => undefined, byId: () => undefined, byPhone: () => undefined };
  const navigation = { push: vi.fn(async () => undefined) };
  const openCheck = vi.fn(press);
  const log = silentLog;
  const service = new KYCService({
    client,
    users,
    countries,
    configuration: { list: () => [] },
    navigation,
    openCheck,
    log,
  });
  return { service, fetched, openCheck, navigation };
}

it.each([
  ['passed', {}, 'success', 1],
  ['not passed', { statuses: [0, 3] }, 'rejected', 1],
  ['left without an answer', { statuses: [3, 3], press: async () => false }, 'rejected', 1],
  ['verified before', { statuses: [2, 2] }, 'failed', 0],
  ['verified by documents', { inspectionType: 0 }, 'legacyFallback', 0],
  ['verified by documents, as only the broker knows', { inspections: () => json(unsupported, { status: 400 }) }, 'legacyFallback', 0],
])('a user who is %s', async (_, options, result, screens) => {
  const { service, openCheck, navigation } = open(options);
  expect(await service.verifyAccount()).toBe(result);
  expect(openCheck).toHaveBeenCalledTimes(screens);
  await service.takeStep('kyc');
  expect(navigation.push.mock.calls).toEqual(result === 'legacyFallback' ? [['/trading-accounts/user-verify/kyc']] : []);
});

it.each([
  [true, '/trading-accounts/user-verify/kyc'],
  [false, '/trading-accounts/real-account?in-reg=true'],
])('allows the identity check after the application for a live account: signed %s', async (isSigned, location) => {
  const { service, navigation } = open({ isSigned, inspectionType: 0 });
  await service.verifyClient();
  expect(navigation.push.mock.calls).toEqual([[location]]);
});

it('passes the inspection on unchanged, also for another token when the first has expired', async () => {
  const tokens: string[] = [];
  const press = async ({ accessToken, renewToken }: IdentityCheckSession) => tokens.push(accessToken, await renewToken()) > 0;
  const { service, fetched } = open({ press });
  expect(await service.checkLiveness(signed, new AbortController().signal)).toBe(true);
  expect(fetched.mock.calls.map(([url, { body }]) => [url, body])).toEqual(
    Array.from({ length: 2 }, () => ['/api/sumsub/v1/inspections/selfies', JSON.stringify(signed)]),
  );
  expect(tokens).toEqual(['idt-1', 'idt-2']);
});

it('waits for a check in the page only, and opens none over the next page', async () => {
  vi.useFakeTimers();
  const silent = open({ inspections: () => new Promise<Response>(() => undefined) });
  const end = expect(silent.service.takeStep('kyc')).rejects.toMatchObject({ l10n: { l10NKey: 'check_connection_and_try_again' } });
  expect(busy.layers.value).toEqual({ page: 1, app: 0 });
  await vi.advanceTimersByTimeAsync(15_000);
  await end;
  vi.useRealTimers();
  const { service, openCheck } = open({
    inspections: () => {
      busy.leavePage();
      return json(signed);
    },
  });
  await service.takeStep('kyc');
  expect(openCheck.mock.calls.map(([{ left }]) => left.aborted)).toEqual([true]);
});
