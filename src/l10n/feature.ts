import { fetchOutside } from '../backend/http/fetchOutside';
import { AcceptLanguageKey } from '../backend/http/headers';
import { NamedStores } from '../backend/storage/namedStores';
import { appVersion } from '../core/application';
import { wakeUps } from '../core/async/wakeUps';
import { ServiceKey } from '../core/container';
import { AppException } from '../core/failures';
import type { Feature } from '../core/feature';
import { Loggers } from '../core/log/loggers';
import { required } from '../core/wire/json';
import { brand } from './brand';
import { fetchCatalogue } from './catalogues';
import { Corrections, TextServiceKey } from './corrections';
import { localeForDevice, readStoredLocale } from './locale';
import { LocaleChoice } from './localeChoice';
import { textSettings } from './textSettings';
import { Texts } from './texts';

/** Whether errors are reported to the developers. */
export const ErrorsReportedKey = new ServiceKey<boolean>('ErrorsReported');

export const texts: Feature = {
  name: 'Texts',
  register(container) {
    container.singleton(
      Texts,
      () => new Texts({ fetchCatalogue, brand, settings: textSettings, areErrorsReported: () => container.get(ErrorsReportedKey) }),
    );

    container.asyncSingleton(LocaleChoice, async () => {
      const stored = await container
        .get(NamedStores)
        .open('Settings')
        .read('language', (tag) => readStoredLocale(required(tag, 'string')))
        .catch(() => undefined);
      return LocaleChoice.start(container.get(Texts), stored ?? localeForDevice(navigator.language), wakeUps);
    });

    container.asyncSingleton(Corrections, async () => {
      const address = container.get(TextServiceKey);
      const corrections = new Corrections({
        texts: container.get(Texts),
        store: container.get(NamedStores).open('Texts'),
        fetchRelease: (name) => fetchRelease(`${address}/${name}?appVersion=${appVersion}`),
        log: container.get(Loggers).get('serviceLocalization'),
      });
      if (address) void corrections.update();
      return corrections;
    }, [LocaleChoice]);

    container.singleton(AcceptLanguageKey, () => () => {
      const { language, country } = container.get(Texts).locale.value;
      return country ? `${language}-${country}` : language;
    });
  },
};

async function fetchRelease(address: string): Promise<unknown> {
  const response = await fetchOutside(address);
  if (response.status === 404) return undefined;
  if (!response.ok) throw new AppException({ logged: `Texts are not sent: ${response.status}` });
  return response.json();
}
