import { beforeEach, expect, it, vi } from 'vitest';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import type { ApiRequest } from '../../backend/http/request';
import { memoryStore } from '../../testing/memoryStore';
import { silentLog } from '../../testing/silentLog';
import { DeleteAccountRequestException } from './sessionFailures';
import { readUser } from './user';
import { UserService } from './userService';
// The service loads it later, which takes a busy machine longer than the tests wait.
import './wallet';

const alex = { id: 12345, isSigned: 'TRUE', countryId: 826, fullName: 'Alex Morgan' };

it('reads missing and unknown values as the most restrictive ones', () => {
  const user = readUser({ ...alex, statusNumber: 7, bankCardStatus: 9, inspectionType: 2, status: 'New', statusLocalization: 'x' });
  expect(user).toMatchObject({
    id: '12345',
    isSigned: true,
    statusNumber: 'pending',
    bankCardStatus: 'absent',
    inspectionType: 'manual',
    hasLiveAccount: false,
    status: { l10NKey: '', defaultValue: 'New' },
  });
  expect(readUser({ ...alex, statusNumber: 4, bankCardStatus: 2, inspectionType: 1 })).toMatchObject({
    statusNumber: 'disabled',
    bankCardStatus: 'approved',
    inspectionType: 'auto',
  });
  expect(() => readUser({ ...alex, id: null })).toThrow();
});

const answers = new Map<string, () => Promise<unknown>>();
const asked: string[] = [];
const client = {
  send: async <T>({ path }: ApiRequest, read: (json: unknown) => T): Promise<T> => {
    asked.push(path);
    return read(await answers.get(path)?.());
  },
};
const store = memoryStore();
const { kept } = store;

let users: UserService;
beforeEach(() => {
  answers.clear();
  answers.set('current-extended', async () => alex);
  answers.set('wallet', async () => ({ id: 'w-1', balance: '320.00', currency: 'USD' }));
  asked.length = 0;
  kept.clear();
  users = new UserService(client, store, silentLog);
});

it('forgets a signed-out client, and ignores late responses for them', async () => {
  await users.refresh();
  await vi.waitFor(() => expect(users.wallet.value?.id).toBe('w-1'));
  const late = users.refresh();
  users.forget();
  await late;
  await vi.waitFor(() => expect(asked).toHaveLength(4));
  expect(users.user.value).toBeUndefined();
  expect(users.wallet.value).toBeUndefined();
});

it('keeps the user when the wallet fails', async () => {
  answers.set('wallet', () => Promise.reject(new NetworkUnavailableFailure()));
  await users.refresh();
  expect(users.user.value?.fullName).toBe('Alex Morgan');
});

it('remembers a requested deletion, also if the broker already had the request', async () => {
  await expect(users.requestDeletion()).rejects.toThrow('not authorized');
  await users.refresh();
  expect(await users.isDeletionRequested()).toBe(false);
  answers.set('account-deletion-request', () => Promise.reject(new DeleteAccountRequestException({})));
  await users.requestDeletion();
  await users.requestDeletion();
  expect(await users.isDeletionRequested()).toBe(true);
  expect([...kept.values()]).toEqual([['12345']]);
});

it.each(['read', 'write'] as const)('reports no failure when the broker has the request and only this device cannot %s', async (method) => {
  vi.spyOn(store, method).mockRejectedValueOnce(new Error('No space'));
  await users.refresh();
  await expect(users.requestDeletion()).resolves.toBeUndefined();
});
