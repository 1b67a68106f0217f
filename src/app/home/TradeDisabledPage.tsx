import { EmptyView } from '../../design/feedback/EmptyView';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';

/** Replaces the markets while trading is disabled. */
export function TradeDisabledPage() {
  const { t } = useTexts();
  return (
    <SupportScreen title={t('home_navigation_markets')} screenName="tradeDisabled" onBack={undefined}>
      <EmptyView isPage icon="info" tone="warn" text={t('unavailable_for_legal_reasons_exception')} />
    </SupportScreen>
  );
}
