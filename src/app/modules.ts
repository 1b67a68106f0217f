import type { Container } from '../core/container';
import { Loggers } from '../core/logging/loggers';

/** What one feature puts into the container. */
export interface FeatureModule {
  readonly name: string;
  readonly register: (container: Container) => void;
}

export type Scope = 'base' | 'user';

const announcements = { base: 'Configure service base dependencies', user: 'Configure service user dependencies' } as const;

/** Runs the modules of a scope in their order. One that fails is logged and does not stop the others. */
export async function configure(container: Container, scope: Scope, modules: readonly FeatureModule[]): Promise<void> {
  const log = container.get(Loggers).get('main');
  log.info(announcements[scope], 'MainDIConfigurator');
  const fail = (error: unknown): void => log.exception(error instanceof Error ? error.message : String(error), error, 'MainDIConfigurator');
  for (const { name, register } of modules) {
    log.info(`Configure ${scope} scope: ${name}`, 'MainDIConfigurator');
    try {
      register(container);
    } catch (error) {
      fail(error);
    }
  }
  for (const error of await container.allReady()) fail(error);
}
