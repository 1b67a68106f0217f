import { AppException } from './failures';

/** A part of the app itself could not be had. Asked for again, it may come. */
export class CodeFailure extends AppException {
  override readonly name = 'CodeFailure';
  override readonly isExpected = true;
  constructor(cause: unknown) {
    const defaultValue = 'Please check your connection and try again';
    super({ message: { l10NKey: 'check_connection_and_try_again', defaultValue }, cause });
  }
}

export const fetchCode = <Code>(load: () => Promise<Code>): Promise<Code> =>
  load().catch((cause: unknown) => {
    throw new CodeFailure(cause);
  });
