import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Analytics } from '../analytics/analytics';
import { AppConfiguration } from '../configuration/appConfiguration';

/** Names of these screens in the support system. */
const knownAs: Readonly<Record<string, string>> = {
  'login?typeKey=0': 'Enter login/pswd',
  'login?typeKey=1': 'Enter login/pswd',
  realAccount: 'new_live_acct_flow',
  UserVerifyPage_poi: 'kyc_poi_flow',
  UserVerifyPage_poa: 'kyc_poa_flow',
  profile: 'Profile',
  depositGateway: 'Select deposit psp',
  deposit: 'Enter deposit data',
  orderEdit: 'Order/Trade edit',
};

/** Opens the support chat as a layer; the page below keeps its state. Undefined if the broker has none. */
export function useSupportChat(screenName: string): (() => void) | undefined {
  const build = useService(AppConfiguration);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  if (!build.service('chat') && !build.service('messaging')) return undefined;
  return () => {
    analytics.logEvent('cs_chat_started_on_selected_screens', { screen_name: knownAs[screenName] ?? screenName });
    void navigation.push(routes.chat.location());
  };
}
