import { type Decimal, digitsOf } from '../../core/decimal';
import { Sheet } from '../../design/feedback/Sheet';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { TradingSymbol } from '../model/symbol';
import styles from './SpecificationSheet.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  readonly isOpen: boolean;
  readonly onClose: () => void;
}

/** With the decimals it has: a step of 0.001 must not read 0. */
const exact = (value: Decimal): string => formatPrice(value, digitsOf(value));

/** What one lot is and how much may be traded. */
export function SpecificationSheet({ symbol, isOpen, onClose }: Props) {
  const { t } = useTexts();
  const rows = [
    [t('specification_panel_min_lots'), symbol.lotMin],
    [t('specification_panel_max_lots'), symbol.lotMax],
    [t('specification_panel_step'), symbol.lotStep],
    [t('specification_panel_contract_size'), symbol.contractSize],
    [t('specification_panel_stop_level_pips'), symbol.minimumStopDistance],
  ] as const;
  return (
    <Sheet isOpen={isOpen} onClose={onClose} title={t('specification_panel_header')}>
      <dl className={styles.rows}>
        {rows.map(
          ([label, value]) =>
            value && (
              <div key={label}>
                <dt>{label}</dt>
                <dd>{exact(value)}</dd>
              </div>
            ),
        )}
      </dl>
    </Sheet>
  );
}
