import { expect, test } from 'vitest';
import { CallFailure } from '../../backend/http/chain';
import { HttpsException } from '../../backend/http/failures';
import { EarlyStart } from './earlyStart';

test('only who is waiting when the time for an answer is up hears of it; all else is just asked for again', async () => {
  const early = new EarlyStart();
  early.begin(Promise.reject(new HttpsException({ status: 503 })));
  await early.accounts();
  early.begin(Promise.reject(new HttpsException({ cause: new CallFailure('timeout') })));
  await expect(early.accounts()).rejects.toThrow(HttpsException);
  await early.accounts();
});
