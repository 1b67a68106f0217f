// @vitest-environment happy-dom
import { createBrowserHistory, createMemoryHistory, createRootRoute, createRoute, createRouter } from '@tanstack/react-router';
import { expect, it, vi } from 'vitest';
import { entryKey, historyIndex, onPageChange, routeAt, silentHistory } from './routerInternals';

it('the router numbers and names history entries, and does not notice silent changes', () => {
  const history = createBrowserHistory();
  const start = historyIndex(history.location.state) ?? Number.NaN;
  history.push('/next');
  history.flush();
  expect([historyIndex(history.location.state), historyIndex(window.history.state)]).toEqual([start + 1, start + 1]);
  const key = entryKey(window.history.state);
  history.replace('/next');
  history.flush();
  expect(entryKey(window.history.state)).not.toBe(key);

  const onChange = vi.fn();
  history.subscribe(onChange);
  silentHistory.replace(window.history.state, '/renamed');
  silentHistory.push(window.history.state);
  expect(onChange).not.toHaveBeenCalled();
  window.history.pushState(null, '', '/another');
  expect(onChange).toHaveBeenCalledOnce();
  history.destroy();
});

it('the router finds the route of a path, and changes pages through the given function', async () => {
  const root = createRootRoute();
  const page = createRoute({ getParentRoute: () => root, path: '/pages/$id' });
  const router = createRouter({ routeTree: root.addChildren([page]), history: createMemoryHistory({ initialEntries: ['/'] }) });
  expect(routeAt(router, '/pages/7')).toBe(page);
  const change = vi.fn((update: () => Promise<void>) => update());
  onPageChange(router, change);
  await router.load();
  change.mockClear();
  await router.navigate({ to: '/pages/$id', params: { id: '7' } });
  await router.load();
  expect(change).toHaveBeenCalled();
  expect(router.state.location.pathname).toBe('/pages/7');
});
