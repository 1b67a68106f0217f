// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { deployedVersion } from './deployedVersion';
import { CodeFailure, fetchCode } from './fetchCode';

const page = (script: string) => `<!doctype html><script type="module" crossorigin src="/assets/${script}.js"></script>`;
const running = new DOMParser().parseFromString(page('index-old'), 'text/html').querySelector('script');
vi.spyOn(document, 'querySelector').mockReturnValue(running);
const reload = vi.fn();
vi.stubGlobal('location', { reload });

/** Loads a missing file. The server has this version, refuses `HEAD`, and answers with this status to requests for its files. */
async function miss(deployed: () => Response, status = 200): Promise<unknown> {
  reload.mockClear();
  const file = { status, headers: { 'Content-Type': 'text/javascript' } };
  const answer = (method?: string) => new Response('', method === 'HEAD' ? { status: 405 } : file);
  vi.stubGlobal('fetch', async (path: string, { method }: RequestInit) => (path === '/' ? deployed() : answer(method)));
  const failed = fetchCode(() => Promise.reject(new TypeError('Importing a module script failed.'))).catch((error: unknown) => error);
  return Promise.race([failed, vi.waitFor(() => expect(reload).toHaveBeenCalled()).then(() => 'reloads')]);
}

it('a missing file reloads the app if there is a new version, and only once for each', async () => {
  expect(await miss(() => new Response(page('index-old')))).toBeInstanceOf(CodeFailure);
  expect(await miss(() => new Response('', { status: 503 }))).toBeInstanceOf(CodeFailure);
  expect(await miss(() => new Response(page('index-new')), 404)).toBeInstanceOf(CodeFailure);
  expect(await miss(() => new Response(page('index-new')))).toBe('reloads');
  expect(await miss(() => new Response(page('index-new')))).toBeInstanceOf(CodeFailure);
  expect(await deployedVersion.open(true)).toBe(true);
  expect(await miss(() => new Response(page('index-newer')))).toBe('reloads');
});

it('the reload opens the new page also after a redirect, with which browsers refuse to open it from the cache', async () => {
  const put = vi.fn(async (_path: string, _page: Response) => {});
  vi.stubGlobal('caches', { keys: async () => ['app-old'], open: async () => ({ put }) });
  const response = new Response(page('index-moved'));
  expect(await miss(() => Object.defineProperty(response, 'redirected', { value: true }))).toBe('reloads');
  const stored = put.mock.calls[0]?.[1];
  expect(stored?.redirected).toBe(false);
  expect(await stored?.text()).toBe(page('index-moved'));
});

it('a file that does not arrive is a failure that only a reload can mend', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => new Response(page('index-old')));
  const late = fetchCode(() => new Promise(() => undefined)).catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await late).toMatchObject({ name: 'CodeFailure', isStuck: true });
  vi.useRealTimers();
});
