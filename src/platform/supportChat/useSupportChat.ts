import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Analytics } from '../analytics/analytics';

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

/** Opens the support chat as a layer; the page below keeps its state. */
export function useSupportChat(screenName: string): () => void {
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  return () => {
    analytics.logEvent('cs_chat_started_on_selected_screens', { screen_name: knownAs[screenName] ?? screenName });
    void navigation.push(routes.chat.location());
  };
}
