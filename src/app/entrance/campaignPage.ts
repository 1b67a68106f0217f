import { NamedStores } from '../../backend/storage/namedStores';
import { type Container, ServiceKey } from '../../core/container';
import { required } from '../../core/wire/json';
import { Analytics } from '../../platform/analytics/analytics';
import { isInAppLocation } from '../navigation/pendingLink';

export const CampaignPageKey = new ServiceKey<() => Promise<string | undefined>>('CampaignPage');

const key = 'registrationFinishedRecentlyKey';

/** Where the campaign that brought a new client wants them to land; asked once after a registration. */
export async function campaignPage(container: Container): Promise<string | undefined> {
  const preferences = container.get(NamedStores).open('preferences');
  if (!(await preferences.read(key, (value) => required(value, 'bool')))) return undefined;
  await preferences.write(key, false);
  const { deep_link_value: page } = await container.get(Analytics).attribution();
  return page && isInAppLocation(page) ? page : undefined;
}
