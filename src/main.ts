import './design/theme/theme.css';
import './app/entrance/splash.css';
import { prefetchCatalogue } from './l10n/catalogues';
import { localeForDevice, localeName } from './l10n/locale';

// Runs long before the app itself is loaded. Most users keep their device's language and theme.
document.documentElement.dataset.theme = matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
prefetchCatalogue(localeName(localeForDevice(navigator.language)));

import('./app/open').then(
  ({ open }) => open(),
  // The network failed, or an update has replaced these files.
  () => setTimeout(() => location.reload(), 3000),
);
