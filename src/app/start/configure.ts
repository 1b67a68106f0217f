import type { Container } from '../../core/container';
import type { UserFeature } from '../../core/feature';
import { Loggers } from '../../core/log/loggers';

export type Scope = 'base' | 'user';

const announcements = { base: 'Configure service base dependencies', user: 'Configure service user dependencies' } as const;

/** Registers the features of a scope. A failing one is logged and does not stop the others. */
export async function configure(container: Container, scope: Scope, features: readonly UserFeature[]): Promise<void> {
  const log = container.get(Loggers).get('main');
  log.info(announcements[scope], 'MainDIConfigurator');
  const fail = (error: unknown): void => log.exception(error instanceof Error ? error.message : String(error), error, 'MainDIConfigurator');
  for (const { name, register } of features) {
    log.info(`Configure ${scope} scope: ${name}`, 'MainDIConfigurator');
    try {
      register(container);
    } catch (error) {
      fail(error);
    }
  }
  for (const error of await container.allReady()) fail(error);
}
