import './design/theme/theme.css';
import './app/entrance/splash.css';
import { prefetchCatalogue } from './l10n/catalogues';
import { localeForDevice, localeName } from './l10n/locale';

// This much is there long before the app itself. Most read in their device's language and light.
document.documentElement.dataset.theme = matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
prefetchCatalogue(localeName(localeForDevice(navigator.language)));

import('./app/open').then(
  ({ open }) => open(),
  // The network went away meanwhile, or a newer app has taken the place of this one.
  () => setTimeout(() => location.reload(), 3000),
);
