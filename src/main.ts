import './design/theme/theme.css';
import './app/entrance/splash.css';
import './core/pressedNotifications';
import { retryStart } from './app/entrance/retryStart';
import { prefetchCatalogue } from './l10n/catalogues';
import { localeForDevice, localeName } from './l10n/locale';

// Runs long before the app itself is loaded. Most users keep their device's language.
const locale = localeName(localeForDevice(navigator.language));
prefetchCatalogue(locale);

// New in Chrome 111. Older versions start the app, but ignore presses on the keypad for the access code.
if (CSS.supports('color', 'color-mix(in srgb, red, red)')) {
  retryStart.watch(locale);
  import('./app/open').then(
    ({ open }) => {
      retryStart.end();
      return open();
    },
    () => retryStart.begin(locale),
  );
} else void retryStart.blameBrowser(locale);
