import type { Container } from './container';

/** What a folder brings to the app: its services, and what has to end when the client leaves. */
export interface Feature {
  readonly name: string;
  readonly register: (container: Container) => void;
}
