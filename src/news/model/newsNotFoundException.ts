import { HttpsException } from '../../backend/http/failures';

export class NewsNotFoundException extends HttpsException {
  override readonly name = 'NewsNotFoundException';
  override readonly isExpected = true;
}
