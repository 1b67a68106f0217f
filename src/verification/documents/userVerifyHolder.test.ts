import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { NetworkUnavailableFailure } from '../../backend/http/failures';
import { SubmitCancelled } from '../../core/failures';
import { readUser, type User } from '../../session/model/user';
import { fakeNavigation } from '../../testing/fakeNavigation';
import { silentLog } from '../../testing/silentLog';
import { json, testClient } from '../../testing/testClient';
import type { UserVerificationFlow } from '../model/moneyRules';
import { dueCategory } from './documents';
import { DocumentsRepository } from './documentsRepository';
import { chosenDocument, UserVerifyHolder } from './userVerifyHolder';

const settings = [
  { categoryId: 1, types: [{ id: 11, count: 1, title: 'Passport' }] },
  { categoryId: 3, types: [{ id: 12, count: 1, title: 'Utility bill' }] },
];
const passport = { categoryId: 1, typeId: 11, files: [{ id: 'file-1', name: 'me.jpg' }] };
const exists = json({ errors: { DocumentTypeId: { code: 'document_already_exists' } } }, { status: 400 });

async function open({
  flow = 'kyc' as UserVerificationFlow,
  statusNumber = 0,
  present = 0,
  bankCardStatus = 0,
  stored = [] as unknown[],
  unsent = new Map(),
} = {}) {
  const userWith = (status: number): User => readUser({ id: '1', isSigned: true, countryId: 826, statusNumber: status, bankCardStatus });
  const users = { user: new BehaviorSubject<User | undefined>(userWith(statusNumber)), refresh: vi.fn(async () => userWith(present)) };
  const upload = vi.fn((): Response | Promise<Response> => json(passport));
  const { client, fetched } = testClient((url, { method }) =>
    method === 'POST' ? upload() : json(url.endsWith('settings') ? settings : stored),
  );
  const countries = { load: async () => undefined, byId: () => undefined, byPhone: () => undefined };
  const navigation = fakeNavigation();
  const analytics = { logEvent: vi.fn() };
  const fitPicture = vi.fn(async (file: Blob) => file);
  const log = silentLog;
  const documents = new DocumentsRepository(client);
  const photographed = { read: () => undefined, write: vi.fn(), clear: vi.fn() };
  const holder = new UserVerifyHolder({ flow, documents, fitPicture, users, countries, navigation, analytics, unsent, photographed, log });
  await vi.waitFor(() => expect(holder.state.data).toBeDefined());
  const fill = async (): Promise<void> => {
    await holder.add({ type: 'SetUserVerifyEvent', categoryId: 1, typeId: 11 });
    await holder.add({ type: 'PicturePicked', index: 0, file: new File(['…'], 'me.jpg') });
    await holder.add({ type: 'CompleteDocFillStepEvent' });
    await holder.add({ type: 'SaveDocFieldValueEvent', fieldValues: { documentNumber: 'A1' } });
  };
  return { holder, users, upload, fetched, navigation, analytics, fill, stored, unsent };
}

it('keeps everything after a failed upload, and resends it with one tap', async () => {
  const { holder, users, upload, fetched, fill } = await open();
  await fill();
  upload.mockReturnValueOnce(json({ status: 500, traceId: 'trace-1' }, { status: 500 }));
  await expect(holder.send({ type: 'CompleteDocFillStepEvent' })).rejects.toBeDefined();
  expect(holder.state.data).toMatchObject({ fillStep: 'fields', sent: undefined, chosen: { typeId: 11 } });
  // The documents count as saved even if reloading the user fails.
  users.refresh.mockRejectedValueOnce(new NetworkUnavailableFailure());
  await holder.send({ type: 'CompleteDocFillStepEvent' });
  expect(upload).toHaveBeenCalledTimes(2);
  // A gateway may have sent the failure although the broker has the documents.
  const uploads = fetched.mock.calls.filter(([, { method }]) => method === 'POST');
  expect(new Set(uploads.map(([, { headers }]) => headers.get('Request-ID'))).size).toBe(1);
  expect(holder.state).toMatchObject({ status: 'data', data: { chosen: undefined, fillStep: 'images' } });
  expect(holder.state.data?.categories[0]?.types[0]?.pictures).toEqual([{ id: 'file-1', name: 'me.jpg' }]);
});

it('stays on the page when an upload is cancelled, and restores the document after a visit to another page', async () => {
  const { holder, upload, fill, fetched, unsent } = await open();
  await fill();
  upload.mockReturnValueOnce(new Promise(() => undefined));
  const sending = expect(holder.send({ type: 'CompleteDocFillStepEvent' })).rejects.toBeInstanceOf(SubmitCancelled);
  await vi.waitFor(() => expect(upload).toHaveBeenCalled());
  await holder.add({ type: 'CancelUpload' });
  await sending;
  expect(holder.state.data).toMatchObject({ sent: undefined, fillStep: 'fields' });
  holder.dispose();

  const again = await open({ unsent });
  expect(again.holder.state.data).toMatchObject({ fillStep: 'fields', chosen: { typeId: 11 } });
  await again.holder.send({ type: 'CompleteDocFillStepEvent' });
  const idOf = ({ mock }: typeof fetched) => mock.calls.find(([, { method }]) => method === 'POST')?.[1].headers.get('Request-ID');
  expect(idOf(again.fetched)).toBe(idOf(fetched));
  again.holder.dispose();
  expect(unsent.size).toBe(0);
});

it('treats a document as sent if only the response was lost', async () => {
  const { holder, upload, fill, stored } = await open();
  await fill();
  stored.push(passport);
  upload.mockReturnValueOnce(exists);
  await holder.send({ type: 'CompleteDocFillStepEvent' });
  expect(holder.state).toMatchObject({ status: 'data', data: { chosen: undefined } });
});

it('sends one document for two taps, and finishes when nothing is missing', async () => {
  const { holder, upload, navigation, analytics, fill } = await open({ stored: [{ ...passport, categoryId: 3, typeId: 12 }] });
  await fill();
  await Promise.all([holder.add({ type: 'CompleteDocFillStepEvent' }), holder.add({ type: 'CompleteDocFillStepEvent' })]);
  expect(upload).toHaveBeenCalledOnce();
  expect(navigation.replace).toHaveBeenCalledExactlyOnceWith('/user-verification-success', { isSent: true });
  expect(analytics.logEvent.mock.calls).toEqual([
    ['kyc_poi_submitted', { document_name: 'Passport', is_also_poa: 'false' }],
    ['kyc_verication_completed'],
  ]);
});

it.each([
  ['complete documents that nobody reviews have expired', 0, 0],
  ['those of a user whose record is outdated are being reviewed', 1, undefined],
])('%s', async (_, present, due) => {
  const both = [passport, { ...passport, categoryId: 3, typeId: 12 }];
  const { holder } = await open({ stored: both, present });
  expect(dueCategory(holder.state.data?.categories ?? [])).toBe(due);
});

it.each([
  ['an expired card', { flow: 'payment', bankCardStatus: 2, statusNumber: 2 }, false],
  ['a user who has begun', { statusNumber: 0 }, true],
  ['a user who was turned down', { statusNumber: 3 }, false],
  ['a card under review', { flow: 'payment', bankCardStatus: 1 }, true],
  ['a new card', { flow: 'payment', bankCardStatus: 0, statusNumber: 2 }, false],
] as const)('%s sees what was sent before: %s', async (_, options, isAsked) => {
  const { holder, fetched } = await open(options);
  expect(fetched.mock.calls.some(([url]) => url.endsWith('/documents'))).toBe(isAsked);
  expect(holder.state.data && chosenDocument(holder.state.data)?.id).toBe('flow' in options ? 14 : undefined);
});
