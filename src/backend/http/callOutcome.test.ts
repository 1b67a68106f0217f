import { expect, test } from 'vitest';
import { CallFailure } from './callFailure';
import { isAnswerLost, isBrokerDown, isFinalRefusal, isUnreached, mayBeDone } from './callOutcome';
import { HttpsException, NetworkUnavailableFailure, ResponseTransformException } from './failures';
import { readServerError } from './serverError';

const answered = (status: number, body?: object) => new HttpsException({ status, serverError: readServerError(body) });
const traced = { traceId: 't-1' };
const unsent = Object.assign(answered(503), { isUnsent: true });

test.each([
  ['the broker refuses', answered(400, traced), { isLost: false, mayBeDone: false, isFinal: true }],
  ['the broker fails', answered(500, traced), { isLost: false, isDown: true, mayBeDone: true, isFinal: false }],
  ['the broker is down', answered(503, traced), { isLost: false, isDown: true, mayBeDone: true, isFinal: false }],
  ['the token has expired', answered(401, traced), { isLost: false, mayBeDone: false, isFinal: false }],
  ['a gateway refuses', answered(403), { isLost: false, mayBeDone: true, isFinal: false }],
  ['a gateway fails', answered(500, { message: 'upstream' }), { isLost: true, mayBeDone: true, isFinal: false }],
  ['a gateway waits too long', answered(504), { isLost: true, mayBeDone: true, isFinal: false }],
  ['a gateway sends 408 with a trace id', answered(408, traced), { isLost: true, mayBeDone: true, isFinal: false }],
  ['nothing came back', new HttpsException({ cause: new CallFailure('timeout') }), { isLost: true, mayBeDone: true, isFinal: false }],
  ['the response is unreadable', new ResponseTransformException({ status: 200 }), { isLost: true, mayBeDone: true, isFinal: false }],
  ['there is no network', new NetworkUnavailableFailure(), { isLost: false, mayBeDone: false, isFinal: false }],
  ['no token could be fetched', unsent, { isLost: false, mayBeDone: false, isFinal: false }],
])('tells whether a change may have been executed when %s', (_, error, expected) => {
  const found = { isLost: isAnswerLost(error), isDown: isBrokerDown(error), mayBeDone: mayBeDone(error), isFinal: isFinalRefusal(error) };
  expect(found).toEqual({ isDown: false, ...expected });
});

test.each([
  ['there is no network', new NetworkUnavailableFailure(), true],
  ['the broker is busy', answered(503), true],
  ['the broker does not have it', answered(404), false],
  ['an empty file came', new ResponseTransformException({ status: 200 }), false],
  ['no picture came', new DOMException('The source image cannot be decoded', 'EncodingError'), false],
])('tells whether a file may still come when %s', (_, failure, may) => expect(isUnreached(failure)).toBe(may));
