import { EmptyView } from '../../design/feedback/EmptyView';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';

/** Shown in place of the markets where trading is switched off. */
export function TradeDisabledPage() {
  const { t } = useTexts();
  return (
    <Screen title={t('home_navigation_markets')}>
      <EmptyView isPage icon="info" tone="warn" text={t('unavailable_for_legal_reasons_exception')} />
    </Screen>
  );
}
