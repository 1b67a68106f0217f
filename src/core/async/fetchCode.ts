import { AppException, type L10NMessage, noAnswer } from '../failures';
import { deployedVersion } from './deployedVersion';
import { withTimeout } from './withTimeout';

/** Together with the question for a new version, a user waits for some 20 seconds. */
const timeLimit = 15_000;

/** A part of the app's code could not be loaded. It can be retried. */
export class CodeFailure extends AppException {
  override readonly name = 'CodeFailure';
  override readonly isExpected = true;
  override readonly isTransient = true;
  /** The browser still waits for the file, and would join every retry to that request: only a reload starts another one. */
  readonly isStuck: boolean;
  constructor(cause: unknown, message: L10NMessage = noAnswer) {
    super({ message, cause });
    this.isStuck = cause instanceof LateCodeFailure;
  }
}

class LateCodeFailure extends Error {
  override readonly name = 'LateCodeFailure';
}

/** WebKit keeps a failed preload, and fails every later import with it. Another request replaces it; the browser has all other files. */
function renewPreloads(): void {
  const preloads = globalThis.document?.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]') ?? [];
  for (const { href } of preloads) fetch(href).catch(() => undefined);
}

/**
 * Loads a part of the app's code. If a release has removed its file, the new version opens instead. `message` is what the user
 * reads when it cannot be loaded.
 */
export async function fetchCode<Code>(load: () => Promise<Code>, message?: L10NMessage): Promise<Code> {
  try {
    return await withTimeout(timeLimit, load, () => new LateCodeFailure());
  } catch (cause) {
    const isReloading = await deployedVersion.open().catch(() => false);
    // Nothing more happens on this page.
    if (isReloading) await new Promise<never>(() => undefined);
    renewPreloads();
    throw new CodeFailure(cause, message);
  }
}
