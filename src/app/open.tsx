import { createRoot } from 'react-dom/client';
import { leaveEntryAbove } from '../design/layers/backButton';
import { AppErrorBoundary } from './AppErrorBoundary';
import { splash } from './entrance/splash';
import { Root } from './Root';
import { reopenFresh } from './reopenFresh';
import { StartFailure } from './StartFailure';
import { start } from './start/start';

export async function open(): Promise<void> {
  const element = document.getElementById('root');
  if (!element) throw new Error('The page has no root');
  const root = createRoot(element);
  reopenFresh();
  // Preloaded: otherwise the font would be requested by the first text.
  void document.fonts.load('1em "Roboto Variable"').catch(() => undefined);
  try {
    await leaveEntryAbove();
    const app = await start();
    app.router.subscribe('onResolved', splash.settle);
    root.render(
      <AppErrorBoundary>
        <Root {...app} />
      </AppErrorBoundary>,
    );
  } catch (error) {
    reportError(error);
    root.render(<StartFailure />);
  }
}
