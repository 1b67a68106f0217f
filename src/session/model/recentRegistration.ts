import type { NamedStore } from '../../backend/storage/namedStores';
import { required } from '../../core/wire/json';

const key = 'registrationFinishedRecentlyKey';

/** A flag that a registration sets for the first start of the signed-in area. */
export const recentRegistration = {
  mark: (preferences: Pick<NamedStore, 'write'>): Promise<void> => preferences.write(key, true),

  /** True once after each registration. */
  async take(preferences: Pick<NamedStore, 'read' | 'write'>): Promise<boolean> {
    if (!(await preferences.read(key, (value) => required(value, 'bool')))) return false;
    await preferences.write(key, false);
    return true;
  },
};
