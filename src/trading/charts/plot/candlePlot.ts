import { type Chart, type DataLoader, dispose, type IndicatorCreate, type KLineData, type Period } from 'klinecharts';
import type { Subscription } from 'rxjs';
import { delay } from '../../../core/async/delay';
import type { CandleSeries } from '../model/candleSeries';
import type { ChartCandle } from '../model/candles';
import { type ChartPeriod, type ChartSettings, minutesOf } from '../model/chartSettings';
import { incrementalIndicator } from './incrementalIndicator';
import { plotFormats } from './plotFormats';
import { plotStyles } from './plotStyles';
import { sharpChart } from './sharpChart';

interface Subject {
  readonly name: string;
  readonly digits: number;
  readonly period: ChartPeriod;
}

const candlePane = 'candle_pane';
const volumePane = 'volume_pane';
const secondaryPane = 'secondary_pane';
/** The volume is told beside the crosshair. */
const nothing = { name: '', calcParamsText: '', legends: [], features: [] };
/** More new candles than this are drawn in one go. */
const fewCandles = 20;
/** Before a page that failed is asked for again. */
const retryDelay = 5000;

const packagePeriod = (period: ChartPeriod): Period => {
  const minutes = minutesOf(period);
  if (minutes < 60) return { type: 'minute', span: minutes };
  if (minutes < 1440) return { type: 'hour', span: minutes / 60 };
  return { type: period === 'month1' ? 'month' : period === 'week1' ? 'week' : 'day', span: 1 };
};

interface Price {
  readonly value: number;
  readonly time: number;
}

interface Calls {
  readonly loadOlder: () => Promise<unknown>;
  /** Whether the newest candle has been scrolled out of sight. */
  readonly onAway: (isAway: boolean) => void;
}

/** Draws one series with the chart package. Another series needs another plot. */
export class CandlePlot {
  readonly #element: HTMLElement;
  readonly #chart: Chart;
  readonly #series: CandleSeries;
  readonly #digits: number;
  readonly #length: number;
  readonly #loadOlder: () => Promise<unknown>;
  readonly #following: Subscription;
  readonly #resizing: ResizeObserver;
  /** What prices have made of the newest candle since the broker told it. */
  #moved: Pick<ChartCandle, 'timestamp' | 'high' | 'low' | 'close'> | undefined;
  #draw: ((candle: KLineData) => void) | undefined;
  #settings: ChartSettings | undefined;
  #labels: readonly string[] = [];

  constructor(element: HTMLElement, series: CandleSeries, { name, digits, period }: Subject, { loadOlder, onAway }: Calls) {
    const chart = sharpChart(element, {
      ...plotFormats,
      layout: { barSpaceLimit: { min: 2, max: 40 }, pane: { minHeight: 40, dragEnabled: false } },
    });
    if (!chart) throw new Error('The chart has no place to be drawn');
    // The chart's keys work from everywhere; it need not be the page's first stop of the tab key.
    for (const stop of element.querySelectorAll('[tabindex]')) stop.removeAttribute('tabindex');
    this.#element = element;
    this.#chart = chart;
    this.#series = series;
    this.#digits = digits;
    this.#length = minutesOf(period) * 60_000;
    this.#loadOlder = loadOlder;
    // A date that is cut off at the edge tells nothing.
    chart.overrideXAxis({
      createTicks: ({ defaultTicks, bounding }) => defaultTicks.filter(({ coord }) => coord > 36 && coord < bounding.width - 24),
    });
    chart.overrideYAxis({
      paneId: candlePane,
      createRange: ({ defaultRange }) => {
        // Scrolled back to other prices, the present one keeps its label at the edge, but no line through a height that is not its own.
        const price = chart.getDataList().at(-1)?.close ?? defaultRange.from;
        chart.getStyles().candle.priceMark.last.line.show = price >= defaultRange.from && price <= defaultRange.to;
        return defaultRange;
      },
    });
    chart.setBarSpace(7);
    chart.setOffsetRightDistance(24);
    // Scrolling and zooming end where the candles do.
    chart.setMaxOffsetLeftDistance(24);
    chart.setMaxOffsetRightDistance(80);
    chart.setSymbol({ ticker: name, pricePrecision: digits, volumePrecision: 0 });
    chart.setPeriod(packagePeriod(period));
    chart.setDataLoader(this.#loader);
    chart.subscribeAction('onVisibleRangeChange', () => onAway(chart.getVisibleRange().to < chart.getDataList().length));
    this.#following = series.changes.subscribe(this.#follow);
    this.#resizing = new ResizeObserver(() => chart.resize());
    this.#resizing.observe(element);
  }

  /** `infoLabels` name the values of the candle under the crosshair: date, open, high, low, close, volume. */
  show(settings: ChartSettings, infoLabels: readonly string[]): void {
    const before = this.#settings;
    this.#settings = settings;
    this.#labels = infoLabels;
    this.paint();
    if (settings.mainState !== before?.mainState) {
      this.#chart.removeIndicator({ paneId: candlePane });
      const calcParams = settings.mainState === 'MA' ? { calcParams: [...settings.averageLengths] } : {};
      const isAdded = settings.mainState !== 'NONE';
      if (isAdded) this.#add({ name: settings.mainState, paneId: candlePane, ...calcParams });
      // The mark of the highest price keeps clear of the line of values.
      this.#chart.overrideYAxis({ paneId: candlePane, gap: { top: isAdded ? 44 : 0.2, bottom: 0.1 } });
    }
    if (settings.isVolumeHidden !== before?.isVolumeHidden) {
      if (settings.isVolumeHidden) this.#chart.removeIndicator({ paneId: volumePane });
      else this.#addPane(volumePane, 56, { name: 'VOL', calcParams: [], createTooltipDataSource: () => nothing });
    }
    if (settings.secondaryState !== before?.secondaryState) {
      this.#chart.removeIndicator({ paneId: secondaryPane });
      // Its values are differences of prices, the others lie around 100.
      const precision = settings.secondaryState === 'MACD' ? this.#digits : 2;
      if (settings.secondaryState !== 'NONE') this.#addPane(secondaryPane, 84, { name: settings.secondaryState, precision });
    }
  }

  /** Candles come less often than prices: the last one goes on with these, so that the chart never differs from what stands beside it. */
  move({ value: close, time }: Price): void {
    const last = this.#series.candles.at(-1);
    if (!last || time < last.timestamp || time >= last.timestamp + this.#length) return;
    const { high, low } = this.#moved?.timestamp === last.timestamp ? this.#moved : last;
    this.#moved = { timestamp: last.timestamp, high: Math.max(high, close), low: Math.min(low, close), close };
    if (this.#chart.getDataList().at(-1)?.close !== close) this.#draw?.(this.#copyOf(last));
  }

  /** Back to the newest candle. */
  scrollToNow(): void {
    this.#chart.scrollToRealTime(200);
  }

  /** Takes over the theme's present colours. */
  paint(): void {
    if (this.#settings) this.#chart.setStyles(plotStyles(this.#element, this.#settings, this.#labels));
  }

  dispose(): void {
    this.#following.unsubscribe();
    this.#resizing.disconnect();
    this.#draw = undefined;
    dispose(this.#chart);
  }

  #add(create: IndicatorCreate): void {
    const id = this.#chart.createIndicator(create, true);
    for (const indicator of id ? this.#chart.getIndicators({ id }) : []) indicator.calc = incrementalIndicator(indicator.calc);
  }

  #addPane(id: string, height: number, indicator: IndicatorCreate): void {
    this.#add({ ...indicator, paneId: id });
    this.#chart.setPaneOptions({ id, height, order: id === volumePane ? 1 : 2 });
    // Room for the line of values.
    if (id === secondaryPane) this.#chart.overrideYAxis({ paneId: id, gap: { top: 22, bottom: 4 } });
  }

  /** The package writes into its candles; the series keeps its own. */
  #copyOf = (candle: ChartCandle): KLineData => {
    const moved = this.#moved;
    if (moved?.timestamp !== candle.timestamp || candle !== this.#series.candles.at(-1)) return { ...candle };
    return { ...candle, close: moved.close, high: Math.max(candle.high, moved.high), low: Math.min(candle.low, moved.low) };
  };

  readonly #loader: DataLoader = {
    getBars: async ({ type, timestamp, callback }) => {
      if (type === 'init') {
        callback(this.#series.candles.map(this.#copyOf), { forward: true });
        return;
      }
      const older = (): KLineData[] => this.#series.candles.filter((candle) => candle.timestamp < (timestamp ?? 0)).map(this.#copyOf);
      let page = older();
      if (page.length === 0) {
        await this.#loadOlder();
        page = older();
      }
      const isOver = page.length === 0 && this.#series.isComplete;
      // As long as it waits for an answer, the package asks for nothing else.
      if (page.length === 0 && !isOver) await delay(retryDelay);
      // Drawn anew meanwhile: then these candles are there already, or belong nowhere.
      if (this.#draw && this.#chart.getDataList()[0]?.timestamp === timestamp) callback(page, { forward: !isOver });
    },
    subscribeBar: ({ callback }) => {
      this.#draw = callback;
    },
    unsubscribeBar: () => {
      this.#draw = undefined;
    },
  };

  #follow = (since: number): void => {
    const { candles } = this.#series;
    const drawn = this.#chart.getDataList().at(-1)?.timestamp ?? Number.POSITIVE_INFINITY;
    let first = candles.length;
    while (first > 0 && (candles[first - 1]?.timestamp ?? 0) >= since && candles.length - first <= fewCandles) first--;
    const changed = candles.slice(first);
    if (since >= drawn && changed.length <= fewCandles) for (const candle of changed) this.#draw?.(this.#copyOf(candle));
    else this.#drawAnew();
  };

  /** The place that the person looks at stays, unless it was the newest candle. */
  #drawAnew(): void {
    const candles = this.#chart.getDataList();
    const { to } = this.#chart.getVisibleRange();
    const place = to < candles.length ? candles[to - 1]?.timestamp : undefined;
    this.#chart.resetData();
    if (place !== undefined) this.#chart.scrollToTimestamp(place);
  }
}
