// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { drafts } from './drafts';
import { type FormControl, useForm } from './useForm';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.mock('../../l10n/useTexts', () => ({ useTexts: () => ({ message: ({ defaultValue }: { defaultValue: string }) => defaultValue }) }));

let form: FormControl<{ amount: string; password: string }>;
const send = vi.fn(async () => undefined);

function Page() {
  form = useForm({ start: { amount: '', password: '' }, send, draft: { name: 'withdrawal', fields: ['amount'] } });
  return null;
}

/** The page after a reload, or on the way back to it. */
const open = (path: string): void => {
  history.replaceState(null, '', path);
  act(() => createRoot(document.createElement('div')).render(<Page />));
};

beforeEach(() => {
  drafts.claim('alex');
  drafts.clearAll();
  open('/1001');
  act(() => form.change({ amount: '250', password: 'Secret123' }));
});

it('finds what was typed for the same account again, but never a secret', () => {
  expect(sessionStorage.getItem('drafts')).toMatch(/^(?!.*Secret123).*250/);
  drafts.claim('alex');
  open('/2001');
  expect(form.values.amount).toBe('');
  open('/1001');
  expect(form.values).toEqual({ amount: '250', password: '' });
});

it.each([
  ['the form has succeeded', () => form.submit()],
  ['the user has signed out', () => drafts.clearAll()],
  ['another user has signed in', () => drafts.claim('lena')],
  ['half an hour', () => vi.setSystemTime(Date.now() + 31 * 60_000)],
])('forgets it after %s', async (_, pass) => {
  await act(async () => pass());
  open('/1001');
  expect(form.values.amount).toBe('');
  vi.useRealTimers();
});
