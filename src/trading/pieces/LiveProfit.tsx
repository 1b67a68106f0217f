import { useCallback } from 'react';
import { maskAmounts } from '../../accounts/model/amountVisibility';
import type { Decimal } from '../../core/decimal';
import { HiddenAmount } from '../../design/text/HiddenAmount';
import { trendOf } from '../../design/trendOf';
import { useLiveText } from '../../design/useLiveText';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { LiveProfits, ProfitKey } from '../model/liveProfits';
import styles from './LiveProfit.module.css';

export interface ProfitLook {
  readonly profits: Pick<LiveProfits, 'read' | 'readPart' | 'subscribe'>;
  readonly currencySign: string;
  /** Amounts are hidden until the user shows them. */
  readonly isShown: boolean;
}

interface Props {
  readonly of: ProfitKey;
  /** Lots, if only a part of the trade counts. */
  readonly part?: Decimal | undefined;
  readonly look: ProfitLook;
}

/** A floating profit that updates itself, without rendering the row around it. */
export function LiveProfit({ of, part, look: { profits, currencySign, isShown } }: Props) {
  const { locale } = useTexts();
  const subscribe = useCallback((onChange: () => void) => profits.subscribe(of, onChange), [profits, of]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: amounts are written as the language has them
  const write = useCallback(
    (text: Text, element: HTMLElement) => {
      const profit = part && typeof of === 'number' ? profits.readPart(of, part) : profits.read(of);
      if (!profit) return;
      const shown = maskAmounts(formatMoney(profit, { symbol: currencySign, showPlus: true, hasCents: true }), isShown);
      if (text.data !== shown) text.data = shown;
      const sign = trendOf(profit) ?? 'none';
      if (element.dataset.sign !== sign) element.dataset.sign = sign;
    },
    [of, part, profits, currencySign, isShown, locale],
  );
  const text = useLiveText<HTMLSpanElement>(subscribe, write);
  return (
    <>
      <span ref={text} className={styles.profit} aria-hidden={!isShown || undefined} />
      {!isShown && <HiddenAmount />}
    </>
  );
}
