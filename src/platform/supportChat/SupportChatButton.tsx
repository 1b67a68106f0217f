import { NavigationKey } from '../../core/navigation';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { IconButton } from '../../design/controls/IconButton';
import { copyText } from '../../design/feedback/copyText';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../analytics/analytics';

interface Props {
  /** Where the client asks from. */
  readonly screenName: string;
  /** What helps the support to find the matter; copied by a long press. */
  readonly supportInfo?: string | undefined;
}

/** As the support knows these screens. */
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

/** The way to a person who helps, for the bar of a page. The page stays as it is below the chat. */
export function SupportChatButton({ screenName, supportInfo }: Props) {
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const { t } = useTexts();
  return (
    <IconButton
      icon="chat"
      label={t('profile_talk')}
      onPress={() => {
        analytics.logEvent('cs_chat_started_on_selected_screens', { screen_name: knownAs[screenName] ?? screenName });
        void navigation.push(routes.chat.location());
      }}
      onLongPress={supportInfo === undefined ? undefined : () => copyText(supportInfo, t('support_buffer_copy'))}
    />
  );
}
