import { useCallback } from 'react';
import { AmountVisibility, maskAmounts } from '../../accounts/model/amountVisibility';
import type { Decimal } from '../../core/decimal';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { HiddenAmount } from '../../design/text/HiddenAmount';
import { trendOf } from '../../design/trendOf';
import { useLiveText } from '../../design/useLiveText';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { LiveProfits, type ProfitKey } from '../model/liveProfits';
import styles from './LiveProfit.module.css';
import { useActiveCurrency } from './useActiveCurrency';

interface Props {
  readonly of: ProfitKey;
  /** Lots, if only a part of the trade counts. */
  readonly part?: Decimal | undefined;
}

/** A floating profit that updates itself, without rendering the row around it. */
export function LiveProfit({ of, part }: Props) {
  const profits = useService(LiveProfits);
  const isShown = useValue(useService(AmountVisibility).isShown$);
  const symbol = useActiveCurrency();
  const { locale } = useTexts();
  const subscribe = useCallback((onChange: () => void) => profits.subscribe(of, onChange), [profits, of]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: amounts are written as the language has them
  const write = useCallback(
    (text: Text, element: HTMLElement) => {
      const profit = part && typeof of === 'number' ? profits.readPart(of, part) : profits.read(of);
      if (!profit) return;
      const shown = maskAmounts(formatMoney(profit, { symbol, showPlus: true, hasCents: true }), isShown);
      if (text.data !== shown) text.data = shown;
      const sign = trendOf(profit) ?? 'none';
      if (element.dataset.sign !== sign) element.dataset.sign = sign;
    },
    [of, part, profits, symbol, isShown, locale],
  );
  const text = useLiveText<HTMLSpanElement>(subscribe, write);
  return (
    <>
      <span ref={text} className={styles.profit} aria-hidden={!isShown || undefined} />
      {!isShown && <HiddenAmount />}
    </>
  );
}
