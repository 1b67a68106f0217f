import { createRoot } from 'react-dom/client';
import './design/theme/theme.css';
import { takeNewVersion } from './app/cachedVersion';
import { LastResort } from './app/LastResort';
import { Root } from './app/Root';
import { reopenFresh } from './app/reopenFresh';
import { StartFailure } from './app/StartFailure';
import { start } from './app/start';

const element = document.getElementById('root');
if (!element) throw new Error('The page has no root');
const root = createRoot(element);

async function open(): Promise<void> {
  if (await takeNewVersion()) return;
  const app = await start();
  root.render(
    <LastResort>
      <Root {...app} />
    </LastResort>,
  );
}

reopenFresh();
open().catch((error: unknown) => {
  reportError(error);
  root.render(<StartFailure />);
});
