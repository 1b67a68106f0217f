import { expect, it } from 'vitest';
import { HttpsException, NetworkUnavailableFailure } from './failures';
import { RequestIds } from './requestIds';
import { readServerError } from './serverError';

const answered = (status: number) => new HttpsException({ status, serverError: readServerError({ traceId: 'trace-1' }) });
const offline = new NetworkUnavailableFailure();

it.each([
  ['the broker was down', [answered(503)], true],
  ['the user was offline at the second attempt', [answered(503), offline], true],
  ['the second attempt came too early', [answered(503), answered(429)], true],
  ['the broker has refused the second attempt', [answered(503), answered(400)], false],
  ['the broker has refused it', [answered(400)], false],
  ['the broker has accepted it', [undefined], false],
])('tells whether the next attempt repeats the last one: %s', async (_, outcomes, isRepeated) => {
  const ids = new RequestIds();
  const sent: string[] = [];
  for (const failure of [...outcomes, undefined]) {
    const send = async (id: string) => {
      sent.push(id);
      if (failure) throw failure;
    };
    await ids.use(['demo', 100], send).catch(() => undefined);
  }
  expect(sent.at(-1) === sent[0]).toBe(isRepeated);
});
