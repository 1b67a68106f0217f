import { expect, test, vi } from 'vitest';
import { CallFailure } from '../../backend/http/chain';
import { HttpsException } from '../../backend/http/failures';
import { HomePrefetch } from './homePrefetch';

test('a prefetch timeout is reported once to the waiting page; other failures are retried by the next request', async () => {
  const load = vi.fn(async () => undefined);
  const prefetch = new HomePrefetch(load);
  load.mockRejectedValueOnce(new HttpsException({ status: 503 }));
  prefetch.start();
  await prefetch.settled();
  load.mockRejectedValueOnce(new HttpsException({ cause: new CallFailure('timeout') }));
  prefetch.start();
  await expect(prefetch.settled()).rejects.toThrow(HttpsException);
  await prefetch.settled();
});
