import { type Decimal, digitsOf } from '../../core/decimal';
import { Facts } from '../../design/cards/Facts';
import { Sheet } from '../../design/layers/Sheet';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { TradingSymbol } from '../model/symbols/symbol';

interface Props {
  readonly symbol: TradingSymbol;
  readonly isOpen: boolean;
  readonly onClose: () => void;
}

/** With all its decimals: 0.001 must not appear as 0. */
const exact = (value: Decimal | undefined): string | undefined => value && formatPrice(value, digitsOf(value));

/** For prices with three or five decimals the value is in tenths of a pip. */
const stopLevel = ({ digits, minimumStopDistance }: TradingSymbol): Decimal | undefined =>
  minimumStopDistance?.div(digits === 3 || digits === 5 ? 10 : 1);

/** Contract size and limits of an instrument. */
export function SpecificationSheet({ symbol, isOpen, onClose }: Props) {
  const { t } = useTexts();
  return (
    <Sheet isOpen={isOpen} onClose={onClose} title={t('specification_panel_header')}>
      <Facts
        rows={[
          [t('specification_panel_min_lots'), exact(symbol.lotMin)],
          [t('specification_panel_max_lots'), exact(symbol.lotMax)],
          [t('specification_panel_step'), exact(symbol.lotStep)],
          [t('specification_panel_contract_size'), exact(symbol.contractSize)],
          [t('specification_panel_stop_level_pips'), exact(stopLevel(symbol))],
        ]}
      />
    </Sheet>
  );
}
