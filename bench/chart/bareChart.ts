import { init, type KLineData } from 'klinecharts';
import type { ChartCandle } from '../../src/trading/charts/candles';
import type { TakeCandle } from './market';

export function openBareChart(root: HTMLElement, candles: readonly ChartCandle[]): TakeCandle {
  let take = (_: KLineData): void => undefined;
  const chart = init(root);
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
