import '../../src/design/theme/theme.css';
import './page.css';
import { rootElement } from '../common/side';
import { openHistory } from './appPage';

Object.assign(window, { bench: { open: await openHistory(rootElement()) } });
