import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import { readUser, type User } from '../../session/model/user';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { silentLog } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import type { VerificationResult } from '../model/kycService';
import { RealAccountHolder } from './realAccountHolder';
import { signApplication } from './signApplication';

const signed = { countryOfResidenceId: 826, countryOfCitizenshipId: 36 };

async function open({
  statusNumber = 0,
  verify = async (): Promise<VerificationResult> => 'success',
  answer = () => json({}),
  isSigned = false,
  hasLiveAccount = false,
} = {}) {
  const user = readUser({ id: '1', isSigned, countryId: 826, statusNumber, inspectionType: 0 });
  // The application counts as signed even if reloading the user fails.
  const refresh = vi.fn(() => Promise.reject(new NetworkUnavailableFailure()));
  const users = { user: new BehaviorSubject<User | undefined>(user), refresh };
  const { client, fetched } = testClient(answer);
  const navigation = fakeNavigation();
  const holder = new RealAccountHolder({
    users,
    countries: { load: async () => undefined },
    kyc: { verifyAccount: verify },
    hasLiveAccount: () => hasLiveAccount,
    sign: (countries) => signApplication(client, countries),
    navigation,
    analytics: { logEvent: () => undefined },
    log: silentLog,
  });
  await vi.waitFor(() => expect(holder.state.data).toBeDefined());
  return { holder, fetched, navigation };
}

const fail = (): Promise<VerificationResult> => Promise.reject(new NetworkUnavailableFailure());
const byDocuments = async (): Promise<VerificationResult> => 'legacyFallback';

it.each([
  ['passes the identity check', {}, 'accountType'],
  ['sends documents instead', { verify: byDocuments }, 'accountType'],
  ['is verified already', { statusNumber: 2, verify: fail }, 'accountType'],
  ['has signed before', { answer: () => json({ errors: { '': { code: 'already_signed' } } }, { status: 400 }) }, 'accountType'],
  ['is turned down', { verify: async () => 'rejected' as const }, 'left'],
  ['cannot be checked', { verify: fail }, 'left'],
])('a user who %s', async (_, options, end) => {
  const { holder, navigation } = await open(options);
  await holder.send({ type: 'SetAccountResidenceEvent', ...signed });
  expect(navigation.pop.mock.calls.length === 1 ? 'left' : holder.state.data?.step).toBe(end);
});

it.each([
  ['by documents, goes to the upload', { verify: byDocuments }, 1, 0],
  ['already, leaves', { statusNumber: 2, verify: fail }, 0, 1],
])('a user who has a live account and is verified %s instead of opening another account', async (_, options, uploads, ends) => {
  const { holder, navigation } = await open({ ...options, hasLiveAccount: true });
  await holder.send({ type: 'SetAccountResidenceEvent', ...signed });
  expect([navigation.replace.mock.calls.length, navigation.pop.mock.calls.length]).toEqual([uploads, ends]);
});

it('runs the identity check after a reload too, when the application is already signed', async () => {
  const verify = vi.fn(async (): Promise<VerificationResult> => 'rejected');
  const { holder, fetched, navigation } = await open({ isSigned: true, verify });
  await holder.send({ type: 'SetAccountResidenceEvent', ...signed });
  expect([fetched.mock.calls.length, verify.mock.calls.length, navigation.pop.mock.calls.length]).toEqual([0, 1, 1]);
});

it('signs with the shown countries, and stays on the page when the broker rejects one', async () => {
  const prohibited = { errors: { countryOfResidenceId: { code: 'country_id_prohibited', message: 'Not there' } } };
  const { holder, fetched } = await open({ answer: () => json(prohibited, { status: 400 }) });
  const failure = await holder.send({ type: 'SetAccountResidenceEvent', ...signed }).catch((error: unknown) => error);
  expect(fetched).toHaveBeenCalledExactlyOnceWith(
    '/api/personal/v1/sign',
    expect.objectContaining({ method: 'PUT', body: JSON.stringify(signed) }),
  );
  expect(failure).toMatchObject({ fields: new Map([['countryOfResidenceId', expect.anything()]]) });
  expect(holder.state.data).toMatchObject({ step: 'citizenship', isSigned: false });
});

it('leads users who verify by documents to the upload', async () => {
  const { holder, navigation } = await open();
  await holder.add({ type: 'AccountCreatedRealAccountEvent' });
  expect(navigation.replace).toHaveBeenCalledWith('/trading-accounts/user-verify/kyc');
});

it.each(['signing', 'being checked'])('does not navigate after the user left while %s', async (moment) => {
  const verify = vi.fn(async (): Promise<VerificationResult> => {
    holder.dispose();
    return 'rejected';
  });
  const { holder, navigation } = await open({ verify });
  const signing = holder.send({ type: 'SetAccountResidenceEvent', ...signed });
  if (moment === 'signing') holder.dispose();
  await signing;
  expect([verify.mock.calls.length, navigation.pop.mock.calls.length]).toEqual([moment === 'signing' ? 0 : 1, 0]);
});
