import { AppException } from '../../core/failures';

/** Reads a response that is a file. An empty one counts as missing. */
export function readFile(answer: unknown): Blob {
  if (answer instanceof Blob && answer.size > 0) return answer;
  throw new AppException();
}
