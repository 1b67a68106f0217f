import type { KLineData } from 'klinecharts';
import { sharpChart } from '../../src/trading/charts/plot/sharpChart';
import { bareSocket } from '../common/bareSocket';
import { candles } from './market';

interface CandleUpdate {
  readonly r: readonly {
    readonly t: string;
    readonly o: number;
    readonly h: number;
    readonly l: number;
    readonly c: number;
    readonly v: number;
  }[];
}

/** The chart package alone, with the same indicators. */
export function openBareChart(root: HTMLElement): void {
  let take = (_: KLineData): void => undefined;
  // Both pages draw the same number of pixels.
  const chart = sharpChart(root);
  chart?.setBarSpace(7);
  chart?.createIndicator({ name: 'MA', paneId: 'candle_pane', calcParams: [5, 10, 20] }, true);
  chart?.createIndicator({ name: 'VOL', calcParams: [] });
  chart?.createIndicator('MACD');
  chart?.setSymbol({ ticker: 'EURUSD', pricePrecision: 5, volumePrecision: 0 });
  chart?.setPeriod({ type: 'minute', span: 1 });
  chart?.setDataLoader({
    getBars: ({ callback }) => callback(candles.map((candle) => ({ ...candle }))),
    subscribeBar: ({ callback }) => {
      take = callback;
    },
  });
  bareSocket({
    SendRates: (records: readonly CandleUpdate[]) => {
      for (const { r } of records) {
        for (const { t, o, h, l, c, v } of r) take({ timestamp: Date.parse(t), open: o, high: h, low: l, close: c, volume: v });
      }
    },
  });
}
