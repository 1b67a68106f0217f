import '../../src/design/theme/theme.css';
import './page.css';
import { quoteMessages } from '../common/quoteMessages';
import type { Script } from '../common/script';
import { rootElement, side } from '../common/side';
import { names } from './names';

if (side === 'app') await (await import('./appPage')).openAppPage(rootElement());
else if (side) (await import('./bare')).openBarePage(rootElement());

const script = (rate: number, every: number): Script => ({ streams: [quoteMessages(names, rate, every)] });

Object.assign(window, { bench: { script } });
