import { NavigationKey } from '../../core/navigation';
import { useService } from '../../core/services';
import { EmptyView } from '../../design/feedback/EmptyView';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';

/** In place of pages that this version does not have yet. */
export function NotAvailablePage() {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  return (
    <Screen onBack={() => navigation.pop()}>
      <EmptyView
        isPage
        icon="clock"
        title={t('TradeApi_EUserLoginResponseStatus_ErrorServiceUnavailable')}
        action={{ label: t('common_ok'), onPress: () => navigation.pop() }}
      />
    </Screen>
  );
}
