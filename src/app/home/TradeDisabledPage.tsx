import { EmptyView } from '../../design/feedback/EmptyView';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';

/** Replaces the markets while trading is disabled. */
export function TradeDisabledPage() {
  const { t } = useTexts();
  return (
    <Screen title={t('home_navigation_markets')}>
      <EmptyView isPage icon="info" tone="warn" text={t('unavailable_for_legal_reasons_exception')} />
    </Screen>
  );
}
