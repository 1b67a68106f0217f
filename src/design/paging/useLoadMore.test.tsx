// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useLoadMore } from './useLoadMore';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

type Look = (entries: readonly { readonly isIntersecting: boolean }[]) => Promise<void>;

const List = ({ load }: { readonly load: () => unknown }) => <i ref={useLoadMore(load, true)} />;

test('loads pages while the end is visible, and does not retry automatically after a failure', async () => {
  let look: Look = async () => undefined;
  const observe = vi.fn();
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe = observe;
      unobserve = vi.fn();
      disconnect = vi.fn();
      constructor(callback: Look) {
        look = callback;
      }
    },
  );
  const load = vi.fn(async () => undefined);
  act(() => createRoot(document.body).render(<List load={load} />));

  await look([{ isIntersecting: true }]);
  expect([load.mock.calls.length, observe.mock.calls.length]).toEqual([1, 2]);
  load.mockRejectedValueOnce(new Error('Offline'));
  await expect(look([{ isIntersecting: true }])).rejects.toThrow('Offline');
  expect(observe).toHaveBeenCalledTimes(2);
  await look([{ isIntersecting: true }]);
  expect(load).toHaveBeenCalledTimes(3);
});
