import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { decimal } from '../../core/decimal';
import { useService } from '../../core/services';
import { useLatest, useValue } from '../../core/state/useHolder';
import { IconButton } from '../../design/controls/IconButton';
import { LateNote } from '../../design/controls/LateNote';
import { ErrorView } from '../../design/feedback/ErrorView';
import { formatPrice } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import { QuoteBook } from '../model/quotes/quoteBook';
import styles from './CandleView.module.css';
import { ChartSkeleton } from './ChartSkeleton';
import type { CandleSeries } from './model/candleSeries';
import type { ChartHolder, SymbolCandleChartModel } from './model/chartHolder';
import { type ChartPeriod, labelOf } from './model/chartSettings';
import { CandlePlot } from './plot/candlePlot';
import { candleTime } from './plot/candleTime';

interface Props {
  readonly holder: ChartHolder;
  readonly model: SymbolCandleChartModel;
}

/** The drawing area: candles of the selected period, or a message if there are none. */
export function CandleView({ holder, model }: Props) {
  const state = useValue(model.series.state);
  if (state.status === 'failed') {
    return (
      <div className={styles.failure}>
        <ErrorView failure={state.failure} onRetry={() => holder.add({ type: 'LoadSymbolCandleChartEvent' })} />
      </div>
    );
  }
  if (state.status === 'loading') {
    return (
      <>
        <LateNote />
        <ChartSkeleton />
      </>
    );
  }
  return <Plot key={model.settings.period} holder={holder} model={model} />;
}

function Plot({ holder, model: { series, settings } }: Props) {
  const quotes = useService(QuoteBook);
  const { t, locale } = useTexts();
  const element = useRef<HTMLDivElement>(null);
  const plot = useRef<CandlePlot>(null);
  const [isAway, setAway] = useState(false);
  const { name, digits } = holder.symbol;
  const { period } = settings;

  useLayoutEffect(() => {
    if (!element.current) return;
    const drawn = new CandlePlot(
      element.current,
      series,
      { name, digits, period },
      {
        loadOlder: () => holder.add({ type: 'AddMoreToCandleChartEvent' }),
        onAway: setAway,
      },
    );
    plot.current = drawn;
    // A theme change only affects CSS properties, so the canvas has to be repainted.
    const themes = new MutationObserver(() => drawn.paint());
    themes.observe(document.documentElement, { attributeFilter: ['data-theme'] });
    return () => {
      themes.disconnect();
      drawn.dispose();
    };
  }, [holder, series, name, digits, period]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new series has a new plot; a new locale writes every number anew
  useLayoutEffect(() => {
    plot.current?.show(settings, [
      t('trading_chart_candle_label_date'),
      t('trading_chart_candle_label_open'),
      t('trading_chart_candle_label_high'),
      t('trading_chart_candle_label_low'),
      t('trading_chart_candle_label_close'),
      t('trading_chart_candle_label_volume'),
    ]);
  }, [settings, t, locale, series]);

  useEffect(() => {
    const move = (): void => {
      const quote = quotes.read(name);
      if (quote?.time) plot.current?.move({ value: Number(quote.bid), time: quote.time });
    };
    move();
    return quotes.subscribe(name, move);
  }, [quotes, name]);

  const summary = useSummary(series, name, period, digits);
  return (
    <>
      <div className={styles.plot} role="img" aria-label={summary}>
        <div ref={element} className={styles.drawing} dir="ltr" aria-hidden="true" data-drawn />
      </div>
      {isAway && (
        <div className={styles.now} dir="ltr">
          <IconButton icon="arrowEnd" label={t('chart_newest_candle')} onPress={() => plot.current?.scrollToNow()} />
        </div>
      )}
    </>
  );
}

/** Text alternative: the last finished candle. Changes once per candle, not with every price. */
function useSummary(series: CandleSeries, name: string, period: ChartPeriod, digits: number): string {
  const title = `${name}, ${labelOf(period)}`;
  const { t } = useTexts();
  const candle = useLatest(series.changes, () => series.candles.at(-2));
  if (!candle) return title;
  const price = (value: number): string => formatPrice(decimal(value), digits);
  const values = [
    `${t('trading_chart_candle_label_open')} ${price(candle.open)}`,
    `${t('trading_chart_candle_label_high')} ${price(candle.high)}`,
    `${t('trading_chart_candle_label_low')} ${price(candle.low)}`,
    `${t('trading_chart_candle_label_close')} ${price(candle.close)}`,
  ];
  return `${title}. ${candleTime(candle.timestamp, period)}: ${values.join(', ')}`;
}
