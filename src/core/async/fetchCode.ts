import { AppException, noAnswer } from '../failures';

/** A part of the app's code could not be loaded. It can be retried. */
export class CodeFailure extends AppException {
  override readonly name = 'CodeFailure';
  override readonly isExpected = true;
  constructor(cause: unknown) {
    super({ message: noAnswer, cause });
  }
}

export const fetchCode = <Code>(load: () => Promise<Code>): Promise<Code> =>
  load().catch((cause: unknown) => {
    throw new CodeFailure(cause);
  });
