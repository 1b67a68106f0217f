import { expect, test } from 'vitest';
import { HttpsException, NetworkUnavailableFailure, ResponseTransformException } from '../../backend/http/failures';
import { isUnreached } from './isUnreached';

test.each([
  ['there is no network', new NetworkUnavailableFailure(), true],
  ['the broker is busy', new HttpsException({ status: 503 }), true],
  ['the broker does not have it', new HttpsException({ status: 404 }), false],
  ['an empty file came', new ResponseTransformException({ status: 200 }), false],
  ['no picture came', new DOMException('The source image cannot be decoded', 'EncodingError'), false],
])('whether a picture may still come when %s', (_, failure, may) => expect(isUnreached(failure)).toBe(may));
