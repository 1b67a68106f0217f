import { type Chart, type DataLoader, dispose, type IndicatorCreate, type KLineData, type Period } from 'klinecharts';
import type { Subscription } from 'rxjs';
import { delay } from '../../../core/async/delay';
import { keysOf } from '../../../core/keysOf';
import type { CandleSeries } from '../model/candleSeries';
import type { ChartCandle } from '../model/candles';
import { type ChartPeriod, type ChartSettings, minutesOf } from '../model/chartSettings';
import { addGestures } from './addGestures';
import { incrementalIndicator } from './incrementalIndicator';
import { plotFormats } from './plotFormats';
import { plotStyles } from './plotStyles';
import { priceTicks } from './priceTicks';
import { sharpChart } from './sharpChart';

interface Subject {
  readonly name: string;
  readonly digits: number;
  readonly period: ChartPeriod;
}

const candlePane = 'candle_pane';
const volumePane = 'volume_pane';
const secondaryPane = 'secondary_pane';
/** In pixels, where there is room for them. */
const paneHeights = { [volumePane]: 56, [secondaryPane]: 84 };
/** Hides the package's own legend: the volume is shown beside the crosshair. */
const nothing = { name: '', calcParamsText: '', legends: [], features: [] };
/** With more new candles than this, the chart is redrawn at once. */
const fewCandles = 20;
/** Milliseconds before a failed page is requested again. */
const retryDelay = 5000;

const packagePeriod = (period: ChartPeriod): Period => {
  const minutes = minutesOf(period);
  if (minutes < 60) return { type: 'minute', span: minutes };
  if (minutes < 1440) return { type: 'hour', span: minutes / 60 };
  return { type: period === 'month1' ? 'month' : period === 'week1' ? 'week' : 'day', span: 1 };
};

const barWidths = { min: 2, max: 40 };

/** The user's text size against the usual one. Larger prices would leave no room for the candles. */
const textSize = (): number => Math.min(1.5, Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1);

interface Price {
  readonly value: number;
  readonly time: number;
}

interface Calls {
  readonly loadOlder: () => Promise<unknown>;
  /** Whether the newest candle is scrolled out of view. */
  readonly onAway: (isAway: boolean) => void;
}

/** Draws one series with the chart package. Another series needs a new plot. */
export class CandlePlot {
  readonly #element: HTMLElement;
  readonly #chart: Chart;
  readonly #series: CandleSeries;
  readonly #digits: number;
  readonly #length: number;
  readonly #loadOlder: () => Promise<unknown>;
  readonly #following: Subscription;
  readonly #resizing: ResizeObserver;
  readonly #removeGestures: () => void;
  /** Changes of the newest candle by live prices, since the broker's last update. */
  #moved: Pick<ChartCandle, 'timestamp' | 'high' | 'low' | 'close'> | undefined;
  #draw: ((candle: KLineData) => void) | undefined;
  #settings: ChartSettings | undefined;
  #labels: readonly string[] = [];
  #textSize = 1;

  constructor(element: HTMLElement, series: CandleSeries, { name, digits, period }: Subject, { loadOlder, onAway }: Calls) {
    const chart = sharpChart(element, {
      ...plotFormats(period),
      layout: { barSpaceLimit: barWidths, pane: { minHeight: 40, dragEnabled: false } },
    });
    if (!chart) throw new Error('The chart has no place to be drawn');
    // Removes the canvas from the tab order: its keys work from anywhere.
    for (const stop of element.querySelectorAll('[tabindex]')) stop.removeAttribute('tabindex');
    this.#element = element;
    this.#chart = chart;
    this.#series = series;
    this.#digits = digits;
    this.#length = minutesOf(period) * 60_000;
    this.#loadOlder = loadOlder;
    // Hides dates that are cut off at the edge.
    chart.overrideXAxis({
      createTicks: ({ defaultTicks, bounding }) => defaultTicks.filter(({ coord }) => coord > 36 && coord < bounding.width - 24),
    });
    chart.overrideYAxis({
      paneId: candlePane,
      createRange: ({ defaultRange }) => {
        // When the chart is scrolled to other prices, the label of the current price stays at the edge, but its line would
        // be at the wrong height.
        const price = chart.getDataList().at(-1)?.close ?? defaultRange.from;
        chart.getStyles().candle.priceMark.last.line.show = price >= defaultRange.from && price <= defaultRange.to;
        return defaultRange;
      },
      createTicks: (ticks) => priceTicks(chart, ticks),
    });
    chart.setBarSpace(7);
    chart.setOffsetRightDistance(24);
    // Limits scrolling and zooming to the candles.
    chart.setMaxOffsetLeftDistance(24);
    chart.setMaxOffsetRightDistance(80);
    chart.setSymbol({ ticker: name, pricePrecision: digits, volumePrecision: 0 });
    chart.setPeriod(packagePeriod(period));
    chart.setDataLoader(this.#loader);
    chart.subscribeAction('onVisibleRangeChange', () => onAway(chart.getVisibleRange().to < chart.getDataList().length));
    this.#following = series.changes.subscribe(this.#follow);
    this.#resizing = new ResizeObserver(() => {
      // While its layer opens again in Firefox, the chart has no size. It would stay empty.
      if (element.clientWidth === 0) return;
      chart.resize();
      this.#fitPanes();
      // A new text size also resizes the chart.
      if (this.#textSize !== textSize()) this.paint();
    });
    this.#resizing.observe(element);
    this.#removeGestures = addGestures(element, chart, barWidths);
  }

  /** `infoLabels`: labels for the candle under the crosshair (date, open, high, low, close, volume). */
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
      // Keeps the highest price clear of the legend.
      this.#chart.overrideYAxis({ paneId: candlePane, gap: { top: isAdded ? 44 : 28, bottom: 20 } });
    }
    if (settings.isVolumeHidden !== before?.isVolumeHidden) {
      if (settings.isVolumeHidden) this.#chart.removeIndicator({ paneId: volumePane });
      else this.#addPane(volumePane, { name: 'VOL', calcParams: [], createTooltipDataSource: () => nothing });
    }
    if (settings.secondaryState !== before?.secondaryState) {
      this.#chart.removeIndicator({ paneId: secondaryPane });
      // MACD values are price differences; other indicators are around 100.
      const precision = settings.secondaryState === 'MACD' ? this.#digits : 2;
      if (settings.secondaryState !== 'NONE') this.#addPane(secondaryPane, { name: settings.secondaryState, precision });
    }
    this.#fitPanes();
  }

  /**
   * Applies live prices to the last candle, which the broker updates less often. Otherwise the chart would differ from the
   * price next to it.
   */
  move({ value: close, time }: Price): void {
    const last = this.#series.candles.at(-1);
    if (!last || time < last.timestamp || time >= last.timestamp + this.#length) return;
    const { high, low } = this.#moved?.timestamp === last.timestamp ? this.#moved : last;
    this.#moved = { timestamp: last.timestamp, high: Math.max(high, close), low: Math.min(low, close), close };
    if (this.#chart.getDataList().at(-1)?.close !== close) this.#draw?.(this.#copyOf(last));
  }

  scrollToNow(): void {
    this.#chart.scrollToRealTime(200);
  }

  /** Repaints with the current theme and text size. */
  paint(): void {
    this.#textSize = textSize();
    if (this.#settings) this.#chart.setStyles(plotStyles(this.#element, this.#settings, this.#labels, this.#textSize));
  }

  dispose(): void {
    this.#following.unsubscribe();
    this.#resizing.disconnect();
    this.#removeGestures();
    this.#draw = undefined;
    dispose(this.#chart);
  }

  #add(create: IndicatorCreate): void {
    const id = this.#chart.createIndicator(create, true);
    for (const indicator of id ? this.#chart.getIndicators({ id }) : []) indicator.calc = incrementalIndicator(indicator.calc);
  }

  #addPane(id: string, indicator: IndicatorCreate): void {
    this.#add({ ...indicator, paneId: id });
    this.#chart.setPaneOptions({ id, order: id === volumePane ? 1 : 2 });
    // Space for the legend.
    if (id === secondaryPane) this.#chart.overrideYAxis({ paneId: id, gap: { top: 22, bottom: 4 } });
  }

  /** The candles keep at least half of the chart's height. */
  #fitPanes(): void {
    const panes = keysOf(paneHeights).filter((id) => this.#chart.getSize(id));
    const wanted = panes.reduce((sum, id) => sum + paneHeights[id], 0);
    const room = this.#element.clientHeight / 2 - (this.#chart.getSize('x_axis_pane')?.height ?? 0);
    const scale = Math.min(1, Math.max(0, room / wanted));
    for (const id of panes) this.#chart.setPaneOptions({ id, height: Math.floor(paneHeights[id] * scale), minHeight: 1 });
  }

  /** Copied, because the package modifies its candles. */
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
      // Delayed: while it waits for an answer, the package requests nothing else.
      if (page.length === 0 && !isOver) await delay(retryDelay);
      // The chart has been redrawn since: these candles are already there, or obsolete.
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

  /** Keeps the scroll position, unless the newest candle was in view. */
  #drawAnew(): void {
    const candles = this.#chart.getDataList();
    const { to } = this.#chart.getVisibleRange();
    const place = to < candles.length ? candles[to - 1]?.timestamp : undefined;
    this.#chart.resetData();
    if (place !== undefined) this.#chart.scrollToTimestamp(place);
  }
}
