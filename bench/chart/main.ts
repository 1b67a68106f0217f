import '../../src/design/theme/theme.css';
import './page.css';
import { makeCandles, stream, type TakeCandle } from './market';

const root = document.getElementById('root');
if (!root) throw new Error('The page has no root');

const candles = makeCandles(10_000);
const isBare = location.search === '?bare';
const take: TakeCandle = isBare
  ? (await import('./bareChart')).openBareChart(root, candles)
  : await (await import('./appChart')).openAppChart(root, candles);

const bench = {
  ticks: 0,
  isDrawn: (): boolean => document.querySelector('canvas') !== null,
  start(rate: number): void {
    const running = candles.at(-1);
    if (!running) return;
    stream(rate, running, (candle) => {
      bench.ticks++;
      take(candle);
    });
  },
};

Object.assign(window, { bench });
