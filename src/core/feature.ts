import type { Container } from './container';

type Hook = (container: Container) => unknown;

/**
 * What a folder brings to the app: its services, and hooks for the phases of a session. Hooks run in the order of the app's
 * feature list; a failing one does not stop the others.
 */
export interface Feature {
  readonly name: string;
  /** Registers services. Look up those of later features only when one is built: they do not exist yet. */
  readonly register: Hook;
  /** Runs once, when the services of all features are ready. */
  readonly whenStarted?: Hook;
  /** A user is signed in and types or sets their access code. */
  readonly whenLocked?: Hook;
  /** The access code was accepted. The user's record may still be loading. */
  readonly whenAuthorized?: Hook;
  /** The broker can be reached again. */
  readonly whenOnline?: Hook;
  /** The user returns to the app after some minutes, or a new day has begun (UTC). What was loaded before may have changed. */
  readonly whenResumed?: Hook;
  /** Each hook removes one thing that belongs to the user. The next user of the device must not find it. */
  readonly whenSignedOut?: readonly Hook[];
}

/**
 * A feature whose services live from sign-in to sign-out. `whenStarted` runs at each sign-in, `whenSignedOut` before they are disposed.
 * `dispose` is only called for services that were used. Users who sign out before they have typed the access code have no user services
 * yet, so neither runs then.
 */
export type UserFeature = Pick<Feature, 'name' | 'register' | 'whenStarted' | 'whenResumed' | 'whenSignedOut'>;
