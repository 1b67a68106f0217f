import type { Container } from '../../core/container';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { AuthService } from '../../session/model/authService';
import { CurrentRegistration } from '../../session/registration/model/currentRegistration';
import type { GuardFacts, GuardName } from '../router/guards';
import { RequiredUpdate } from '../update/requiredUpdate';
import type { UserScope } from './userScope';

/** Guards that depend on the remote configuration. */
const configured: ReadonlySet<GuardName> = new Set(['tradeDisabled', 'tradeEnabled', 'registrationFlow']);

/** Collects what the guards of a page need, and waits for nothing else. */
export const guardFacts =
  (container: Container, userScope: Pick<UserScope, 'ready'>) =>
  async (guards: readonly GuardName[]): Promise<GuardFacts> => {
    const session = container.get(AuthService);
    const configuration = container.get(RemoteConfiguration);
    const updates = container.get(RequiredUpdate);
    const build = container.get(AppConfiguration);
    await session.ready;
    await userScope.ready;
    if (guards.some((guard) => configured.has(guard))) {
      await configuration.ready;
      // Some values depend on the user's country: without it, trading might open where it is not allowed.
      if (session.status.value === 'authorized') {
        await container
          .get(Countries)
          .load()
          .catch(() => undefined);
      }
    }
    if (guards.includes('newerVersion')) await updates.ready;
    return {
      session: session.facts,
      isTradingDisabled: configuration.bool('disable_trading'),
      hasUpdate: updates.update.value !== undefined,
      isLegacyRegistration: () => configuration.bool('is_legacy_registration'),
      lead: container.get(CurrentRegistration).lead,
      takeUpdate: (from) => updates.takeLocation(from),
      isOwnSite: (address) => build.isOwnSite(address, location.origin),
    };
  };
