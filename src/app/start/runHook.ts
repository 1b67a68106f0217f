import type { Container } from '../../core/container';
import type { Feature } from '../../core/feature';
import { Loggers } from '../../core/log/loggers';

export type HookName = Exclude<keyof Feature, 'name' | 'register' | 'whenSignedOut'>;

/** Calls one hook of all features. A failing one does not stop the others. */
export function runHook<Name extends HookName>(container: Container, features: readonly Pick<Feature, 'name' | Name>[], hook: Name): void {
  for (const feature of features) {
    try {
      feature[hook]?.(container);
    } catch (error) {
      container
        .get(Loggers)
        .get('main')
        .exception(`Got an error during ${hook.replace('when', 'on')} call`, error, feature.name);
    }
  }
}
