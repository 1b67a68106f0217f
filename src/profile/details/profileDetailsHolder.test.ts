import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import type { ApiRequest } from '../../backend/http/request';
import { readUser } from '../../session/model/user';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { silentLog as log } from '../../testing/silentLog';
import { ProfileDetailsHolder } from './profileDetailsHolder';

const alex = readUser({ id: '1', isSigned: true, countryId: 826, fullName: 'Alex Morgan' });
const navigation = fakeNavigation();
beforeEach(() => void vi.clearAllMocks());

function openDetails({ isLoaded = true, link = '' } = {}) {
  const users = {
    user: new BehaviorSubject(isLoaded ? alex : undefined),
    refresh: vi.fn(async () => alex),
    isDeletionRequested: vi.fn(async () => false),
  };
  const client = { send: async <T>(_: ApiRequest, read: (json: unknown) => T): Promise<T> => read({ url: link }) };
  const openWebPage = vi.fn();
  const kyc = { verifyClient: async () => undefined };
  const session = { signOut: async () => undefined };
  const holder = new ProfileDetailsHolder({ users, session, kyc, client, navigation, openWebPage, log });
  return { holder, users, openWebPage };
}

it('keeps showing the user when a refresh fails, and stops at sign-out', async () => {
  const { holder, users } = openDetails();
  users.refresh.mockRejectedValueOnce(new NetworkUnavailableFailure());
  await holder.add({ type: 'RefreshProfileDetailsEvent' });
  expect(holder.state).toMatchObject({ status: 'data', data: { user: alex, loadingState: 'isFailed' } });
  await holder.add({ type: 'RefreshProfileDetailsEvent' });
  expect(holder.state.data?.loadingState).toBe('isReady');
  users.user.next(undefined);
  expect(holder.state.status).toBe('empty');
});

it('loads a user whose record is still missing, and repeats that after a failure', async () => {
  const { holder, users } = openDetails({ isLoaded: false });
  users.refresh.mockRejectedValueOnce(new NetworkUnavailableFailure());
  expect(holder.state.status).toBe('loading');
  await vi.waitFor(() => expect(holder.state.error).toBeInstanceOf(NetworkUnavailableFailure));
  users.refresh.mockImplementation(async () => {
    users.user.next(alex);
    return alex;
  });
  await holder.add({ type: 'RefreshProfileDetailsEvent' });
  expect(holder.state).toMatchObject({ status: 'data', data: { user: alex, loadingState: 'isReady' } });
});

it.each([
  ['https://portal.example/personal-info?ticket=k-1', true],
  ['http://localhost:5173/portal/personal-info', true],
  ['javascript:alert(1)', false],
  ['/portal/personal-info', false],
])('opens the page for editing at %s: %s', async (link, isOpened) => {
  const { holder, openWebPage } = openDetails({ link });
  await holder.add({ type: 'EditProfileEvent' });
  expect(openWebPage.mock.calls).toEqual(isOpened ? [[link]] : []);
  expect(holder.state.error === undefined).toBe(isOpened);
});

it.each([
  ['asked for before', async () => true, '/profile-details/delete-success'],
  ['that may have been asked for', () => Promise.reject(new Error('The store is broken')), '/profile-details/delete'],
])('a press opens the right page for a deletion %s', async (_, isRequested, location) => {
  const { holder, users } = openDetails();
  users.isDeletionRequested.mockImplementation(isRequested);
  await holder.add({ type: 'DeleteAccountEvent' });
  expect(vi.mocked(navigation.push).mock.lastCall).toContain(location);
});
