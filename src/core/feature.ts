import type { Container } from './container';

type Hook = (container: Container) => unknown;

/**
 * What a folder brings to the app: its services, and what it does at the turning points of a session.
 * Hooks run in the order of the app's list of features; one that fails does not stop the others.
 */
export interface Feature {
  readonly name: string;
  /** Registers services, and looks none up: those of later features are not there yet. */
  readonly register: Hook;
  /** Once, when the services of all features are ready. */
  readonly whenStarted?: Hook;
  /** Somebody is signed in, and types or sets the access code. */
  readonly whenLocked?: Hook;
  /** The access code was right and the user is loaded. */
  readonly whenAuthorized?: Hook;
  /** The broker can be reached again. */
  readonly whenOnline?: Hook;
  /** Each removes one thing that belongs to the user. The next user of the device must not find it. */
  readonly whenSignedOut?: readonly Hook[];
}

/** A feature whose services live from sign-in to sign-out. They start in their constructor and end in `dispose`, so there are no hooks. */
export type UserFeature = Pick<Feature, 'name' | 'register'>;
