import { memo, startTransition, useEffect, useMemo, useState } from 'react';
import { AmountVisibility, maskAmounts } from '../../accounts/model/amountVisibility';
import type { Decimal } from '../../core/decimal';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Copies } from '../../design/cards/Copies';
import { Skeleton } from '../../design/controls/Skeleton';
import { EmptyView } from '../../design/feedback/EmptyView';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { StateView } from '../../design/feedback/StateView';
import { MaskedText } from '../../design/text/MaskedText';
import { trendOf } from '../../design/trendOf';
import { formatDate } from '../../l10n/dates';
import { formatMoney, formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { ClosedTrade, HistoryDay } from '../model/historyDays';
import { HistoryStore } from '../model/historyStore';
import { signedVolume } from '../model/orderRules';
import type { TradingSymbol } from '../model/symbols/symbol';
import { SymbolsService } from '../model/symbols/symbolsService';
import { MissingTrades } from '../pieces/MissingTrades';
import { SignedVolumeChip } from '../pieces/SignedVolumeChip';
import { SymbolIcon } from '../pieces/SymbolIcon';
import { useActiveCurrency } from '../pieces/useActiveCurrency';
import styles from './HistoryTab.module.css';

interface Props {
  readonly onOpen: (trade: ClosedTrade) => void;
}

/** Closed trades of 90 days, grouped by day. */
export function HistoryTab({ onOpen }: Props) {
  const history = useService(HistoryStore);
  const { t } = useTexts();
  const state = useValue(history.states);
  const isWhole = useValue(history.isWhole$);
  const categories = useValue(useService(SymbolsService).categories);
  const symbols = useMemo(() => new Map(categories.flatMap((each) => each.symbols.map((symbol) => [symbol.name, symbol]))), [categories]);
  return (
    <PullToRefresh onRefresh={history.refresh}>
      {!isWhole && <MissingTrades />}
      <StateView state={state} loading={<Loading />} onRetry={history.refresh}>
        {({ days }) =>
          days.length > 0 ? (
            <Days days={days} symbols={symbols} onOpen={onOpen} />
          ) : (
            isWhole && <EmptyView icon="history" text={t('empty_trades_history_list_message')} />
          )
        }
      </StateView>
    </PullToRefresh>
  );
}

interface ShownDay {
  readonly day: HistoryDay;
  /** Instruments by name, for their symbols. */
  readonly symbols: ReadonlyMap<string, TradingSymbol>;
}

/** Trades that are rendered at a time: first more than fit on a screen, then as many as slow phones render in a moment. */
const firstPortion = 60;
const portion = 120;

/** Takes over the next days that have changed. Until it is their turn, older ones stay as they are. */
function takeNext(shown: readonly ShownDay[], days: readonly HistoryDay[], symbols: ShownDay['symbols']): readonly ShownDay[] {
  const next: ShownDay[] = [];
  const max = shown.length === 0 ? firstPortion : portion;
  let changed = 0;
  for (const day of days) {
    if (changed >= max) break;
    const known = shown[next.length];
    if (known?.day !== day || known.symbols !== symbols) changed += day.records.length;
    next.push({ day, symbols });
  }
  if (changed === 0 && next.length === shown.length) return shown;
  const oldest = next.at(-1)?.day.date;
  const isWhole = oldest === undefined || next.length === days.length;
  return isWhole ? next : [...next, ...shown.filter(({ day }) => day.date < oldest)];
}

interface DaysProps extends Props {
  readonly days: readonly HistoryDay[];
  readonly symbols: ShownDay['symbols'];
}

/**
 * Ninety days can contain thousands of trades. Rendered in one piece, they would start anew after each update of the page, which on slow
 * phones comes before they are complete. So each portion is on screen before the next one starts. While the tab is hidden, none does.
 */
function Days({ days, symbols, onOpen }: DaysProps) {
  const [before, setBefore] = useState<readonly ShownDay[]>([]);
  const shown = useMemo(() => takeNext(before, days, symbols), [before, days, symbols]);
  useEffect(() => {
    if (shown === before) return;
    const frame = requestAnimationFrame(() => startTransition(() => setBefore(shown)));
    return () => cancelAnimationFrame(frame);
  }, [shown, before]);
  return (
    <div className={styles.days}>
      {shown.map((each) => (
        <Day key={each.day.date.getTime()} {...each} onOpen={onOpen} />
      ))}
    </div>
  );
}

const Day = memo(function Day({ day: { date, records, profit, loss, total }, symbols, onOpen }: ShownDay & Props) {
  const { t } = useTexts();
  const isShown = useValue(useService(AmountVisibility).isShown$);
  const symbol = useActiveCurrency();
  const money = (amount: Decimal, showPlus = false): string => maskAmounts(formatMoney(amount, { symbol, showPlus }), isShown);
  return (
    <section>
      <header className={styles.header}>
        <h2>{formatDate(date, 'dayHeading')}</h2>
        <p className={styles.sums}>
          <span>
            <MaskedText>{t('portfolio_history_profit_sum', { value: money(profit) })}</MaskedText>
          </span>
          <span>
            <MaskedText>{t('portfolio_history_loss_sum', { value: money(loss) })}</MaskedText>
          </span>
          <span>
            <MaskedText>{t('portfolio_history_total_pl_sum', { value: money(total) })}</MaskedText>
          </span>
        </p>
      </header>
      <div className={styles.trades} style={{ '--trades': records.length }}>
        {records.map((trade) => (
          <button key={trade.id} type="button" className={styles.trade} onClick={() => onOpen(trade)}>
            <SymbolIcon name={trade.symbol} symbol={symbols.get(trade.symbol)} />
            <span className={styles.cell}>
              <b>{trade.symbol}</b>
              <small>{formatDate(trade.closeTime, 'time')}</small>
            </span>
            <span className={styles.cell}>
              <SignedVolumeChip volume={signedVolume(trade)} />
              {trade.closePrice && <small dir="ltr">@ {formatPrice(trade.closePrice, trade.digits ?? 5)}</small>}
            </span>
            <b className={styles.profit} data-sign={trendOf(trade.profit)}>
              <MaskedText>{money(trade.profit, true)}</MaskedText>
            </b>
          </button>
        ))}
      </div>
    </section>
  );
});

const Loading = () => (
  <div className={styles.days} aria-hidden="true">
    <Copies count={5}>
      <section>
        <header className={styles.header}>
          <Skeleton width={145} height={20} />
          <p className={styles.sums}>
            <Copies count={3}>
              <span>
                <Skeleton width={70} height={18} />
              </span>
            </Copies>
          </p>
        </header>
        <div className={styles.trades}>
          <div className={styles.trade}>
            <Skeleton width={36} height={36} radius={18} />
            <Skeleton width={64} />
            <Skeleton width={64} />
            <Skeleton width={56} />
          </div>
        </div>
      </section>
    </Copies>
  </div>
);
