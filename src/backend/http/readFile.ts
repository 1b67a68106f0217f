import { AppException } from '../../core/failures';

/** For requests whose answer is a file. An empty one is none. */
export function readFile(answer: unknown): Blob {
  if (answer instanceof Blob && answer.size > 0) return answer;
  throw new AppException();
}
