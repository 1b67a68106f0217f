import { useCallback } from 'react';
import { type Decimal, decimal } from '../../core/decimal';
import { SpokenText } from '../../design/text/SpokenText';
import { trendOf } from '../../design/trendOf';
import { formatPercent } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { Quote } from '../model/quotes/quoteBook';
import type { TradingSymbol } from '../model/symbols/symbol';
import { LivePrice } from '../pieces/LivePrice';
import { useQuoteText } from '../pieces/useQuoteText';
import styles from './PriceHeadline.module.css';

interface Props {
  readonly symbol: TradingSymbol;
  /** The price is an old one, although the market is open. */
  readonly isStale: boolean;
}

/** The current price and its change since yesterday's close. */
export function PriceHeadline({ symbol: { name, digits, previousClose }, isStale }: Props) {
  const { t } = useTexts();
  return (
    <p className={styles.price} data-stale={isStale || undefined}>
      <SpokenText>{t('trade_overview_price_title')} </SpokenText>
      <LivePrice symbol={name} side="bid" digits={digits} />
      {previousClose.gt(0) && <Change symbol={name} since={previousClose} />}
    </p>
  );
}

function Change({ symbol, since }: { readonly symbol: string; readonly since: Decimal }) {
  const write = useCallback(
    (quote: Quote | undefined, element: HTMLElement) => {
      if (!quote) return '';
      const change = decimal(quote.bid).minus(since).div(since).times(100);
      const direction = trendOf(change);
      element.dataset.direction = direction ?? 'none';
      return `${direction === 'up' ? '+' : ''}${formatPercent(change, 2)}`;
    },
    [since],
  );
  return <small ref={useQuoteText<HTMLElement>(symbol, write)} dir="ltr" />;
}
