// @vitest-environment happy-dom
import { act } from 'react';
import { expect, it } from 'vitest';
import { CachedQuery } from '../../backend/storage/cachedQuery';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { showPage } from '../../testing/showPage';
import { silentLog } from '../../testing/silentLog';
import { type Query, useQuery } from './useQuery';

const Page = ({ query }: { readonly query: Query<string> }) => <StateView state={useQuery(query)}>{(name) => name}</StateView>;

it('a failed refresh is told once, not again on the next visit', async () => {
  let answer = async (): Promise<string> => 'Bank';
  const query = new CachedQuery({ log: silentLog, tag: 'List', event: 'Load', fetch: () => answer() });
  const told: unknown[] = [];
  toasts.current.subscribe((toast) => toast && told.push(toast.text));

  const leave = await showPage(<Page query={query} />);
  answer = async () => Promise.reject(new Error('broken'));
  await act(query.refresh);
  expect(told).toHaveLength(1);
  leave();
  answer = () => new Promise(() => undefined);
  const leaveAgain = await showPage(<Page query={query} />);
  expect(document.body.textContent).toBe('Bank');
  expect(told).toHaveLength(1);
  leaveAgain();
});
