import type { KLineData } from 'klinecharts';
import type { ChartCandle } from '../../src/trading/charts/candles';
import { sharpChart } from '../../src/trading/charts/sharpChart';
import type { TakeCandle } from './market';

export function openBareChart(root: HTMLElement, candles: readonly ChartCandle[]): TakeCandle {
  let take = (_: KLineData): void => undefined;
  // Both sides draw the same number of pixels.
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
  return (candle) => take({ ...candle });
}
