import '../../src/design/theme/theme.css';
import './page.css';
import { message, type Script } from '../common/script';
import { rootElement, side } from '../common/side';
import { ticks } from './market';

if (side === 'app') await (await import('./appChart')).openAppChart(rootElement());
else if (side) (await import('./bareChart')).openBareChart(rootElement());

const script = (every: number): Script => ({
  streams: [
    {
      every,
      messages: ticks(400).map(({ timestamp, open: o, high: h, low: l, close: c, volume: v }) =>
        message('SendRates', [{ s: 'EURUSD', p: 1, r: [{ t: new Date(timestamp).toISOString(), o, h, l, c, v }] }]),
      ),
    },
  ],
});

Object.assign(window, { bench: { script } });
