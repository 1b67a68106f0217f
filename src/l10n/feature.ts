import { AppConfiguration } from '../platform/configuration/appConfiguration';
import type { Container } from '../core/container';
import { AppException } from '../core/failures';
import { asrT } from '../core/json';
import { Loggers } from '../core/logging/loggers';
import { fetchOutside } from '../backend/http/fetchOutside';
import { AcceptLanguageKey, appVersion } from '../backend/http/headers';
import { NamedStores } from '../backend/storage/namedStores';
import { brand } from './brand';
import { fetchCatalogue } from './catalogues';
import { Corrections } from './corrections';
import { localeForDevice, readStoredLocale } from './locale';
import { LocaleHolder } from './localeHolder';
import { textSettings } from './textSettings';
import { Texts } from './texts';

export function registerBase(container: Container): void {
  container.singleton(Texts, () => new Texts({ fetchCatalogue, brand, settings: textSettings }));

  container.asyncSingleton(LocaleHolder, async () => {
    const stored = await container
      .get(NamedStores)
      .open('Settings')
      .read('language', (tag) => readStoredLocale(asrT(tag, 'string')));
    return LocaleHolder.start(container.get(Texts), stored ?? localeForDevice(navigator.language));
  });

  container.asyncSingleton(Corrections, async () => {
    const address = container.get(AppConfiguration).service('texts');
    const corrections = new Corrections({
      texts: container.get(Texts),
      store: container.get(NamedStores).open('Texts'),
      fetchRelease: (name) => fetchRelease(`${address}/${name}?appVersion=${appVersion}`),
      log: container.get(Loggers).get('serviceLocalization'),
    });
    if (address) void corrections.update();
    return corrections;
  }, [LocaleHolder, AppConfiguration]);

  container.singleton(AcceptLanguageKey, () => () => {
    const { language, country } = container.get(Texts).locale.value;
    return country ? `${language}-${country}` : language;
  });
}

async function fetchRelease(address: string): Promise<unknown> {
  const response = await fetchOutside(address);
  if (response.status === 404) return undefined;
  if (!response.ok) throw new AppException({ data: { status: response.status } });
  return response.json();
}
