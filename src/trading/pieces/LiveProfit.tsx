import { useLayoutEffect, useRef } from 'react';
import { maskAmounts } from '../../accounts/model/amountVisibility';
import { trendOf } from '../../design/trendOf';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { LiveProfits, ProfitKey } from '../model/liveProfits';
import styles from './LiveProfit.module.css';

export interface ProfitLook {
  readonly profits: Pick<LiveProfits, 'read' | 'subscribe'>;
  readonly currencySign: string;
  /** Amounts are hidden until the client opens the eye. */
  readonly isShown: boolean;
}

interface Props {
  readonly of: ProfitKey;
  readonly look: ProfitLook;
}

/** A floating profit that writes itself: no price ever renders the row around it. */
export function LiveProfit({ of, look: { profits, currencySign, isShown } }: Props) {
  const { locale } = useTexts();
  const cell = useRef<HTMLSpanElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: amounts are written as the language has them
  useLayoutEffect(() => {
    const element = cell.current;
    if (!element) return;
    const text = element.appendChild(document.createTextNode(''));
    let sign: string | undefined;
    const write = (): void => {
      const profit = profits.read(of);
      if (!profit) return;
      text.data = maskAmounts(formatMoney(profit, { symbol: currencySign, showPlus: true }), isShown);
      const next = trendOf(profit) ?? 'none';
      if (next !== sign) {
        sign = next;
        element.dataset.sign = next;
      }
    };
    write();
    const stop = profits.subscribe(of, write);
    return () => {
      stop();
      text.remove();
    };
  }, [of, profits, currencySign, isShown, locale]);
  return <span ref={cell} className={styles.profit} />;
}
