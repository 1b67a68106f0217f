import './design/theme/theme.css';
import './app/entrance/splash.css';
import './core/pressedNotifications';
import { retryStart } from './app/entrance/retryStart';
import { prefetchCatalogue } from './l10n/catalogues';
import { localeForDevice, localeName } from './l10n/locale';

// Runs long before the app itself is loaded. Most users keep their device's language.
const locale = localeName(localeForDevice(navigator.language));
prefetchCatalogue(locale);

// Each request needs it. Older versions of Chrome can read the app's code, but not start it.
if ('timeout' in AbortSignal) {
  retryStart.watch(locale);
  import('./app/open').then(
    ({ open }) => {
      retryStart.end();
      return open();
    },
    () => retryStart.begin(locale),
  );
} else void retryStart.blameBrowser(locale);
