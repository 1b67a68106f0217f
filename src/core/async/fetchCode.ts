import { AppException, noAnswer } from '../failures';
import { deployedVersion } from './deployedVersion';

/** A part of the app's code could not be loaded. It can be retried. */
export class CodeFailure extends AppException {
  override readonly name = 'CodeFailure';
  override readonly isExpected = true;
  constructor(cause: unknown) {
    super({ message: noAnswer, cause });
  }
}

/** Loads a part of the app's code. If a release has removed its file, the new version opens instead. */
export async function fetchCode<Code>(load: () => Promise<Code>): Promise<Code> {
  try {
    return await load();
  } catch (cause) {
    const isReloading = await deployedVersion.open().catch(() => false);
    // Nothing more happens on this page.
    if (isReloading) await new Promise<never>(() => undefined);
    throw new CodeFailure(cause);
  }
}
