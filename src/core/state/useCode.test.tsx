// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useCode } from './useCode';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));

function Page({ load }: { readonly load: () => Promise<string> }) {
  const [code, retry] = useCode(load);
  return (
    <button type="button" onClick={retry}>
      {code.status} {code.data}
    </button>
  );
}

test('code that failed to load is available after a retry, and the page stays', async () => {
  const load = vi.fn(async () => 'chart').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await act(async () => createRoot(document.body).render(<Page load={load} />));
  const button = document.querySelector('button');
  expect(button?.textContent).toBe('error ');
  await act(async () => button?.click());
  expect(button?.textContent).toBe('data chart');
});
