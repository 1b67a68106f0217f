import type { Subscription } from 'rxjs';
import type { NamedStore } from '../backend/storage/namedStores';
import { ServiceKey } from '../core/container';
import type { Logger } from '../core/log/logger';
import { required, requiredMap } from '../core/wire/json';
import { type AppLocale, localeName } from './locale';
import type { CatalogueTexts, Texts } from './texts';

/** Address of the service for text corrections; empty for none. */
export const TextServiceKey = new ServiceKey<string>('TextService');

interface CorrectionSources {
  readonly texts: Texts;
  /** The last release of each language, for the next start. */
  readonly store: Pick<NamedStore, 'read' | 'write' | 'remove'>;
  /** Undefined if there are no corrections. */
  readonly fetchRelease: (name: string) => Promise<unknown>;
  readonly log: Logger;
}

const tag = 'LocalizelyDelegate';
const readTexts = (value: unknown): CatalogueTexts => requiredMap(value, (text) => required(text, 'string'));

/** Text corrections that are delivered over the air. They override the texts of the build. */
export class Corrections {
  readonly #sources: CorrectionSources;
  readonly #subscription: Subscription;
  /** Whether a stored release was applied to the current language. */
  #kept: Promise<boolean> = Promise.resolve(false);

  constructor(sources: CorrectionSources) {
    this.#sources = sources;
    this.#subscription = sources.texts.locale.subscribe((locale) => {
      this.#kept = this.#useKept(locale);
    });
    sources.log.info('Localizely initialized succeessfuly.', tag);
  }

  dispose(): void {
    this.#subscription.unsubscribe();
  }

  /** Fetches corrections for the current language. Never rejects: without a response the texts stay as they are. */
  async update(): Promise<void> {
    const { texts, store, fetchRelease, log } = this.#sources;
    const locale = texts.locale.value;
    log.info('Localizely start update localization', tag);
    try {
      const release = await fetchRelease(localeName(locale));
      // The stored release is older, so it has to be applied first.
      const isKept = await this.#kept;
      if (release !== undefined) {
        const corrections = readTexts(release);
        await texts.correct(locale, corrections);
        await store.write(localeName(locale), corrections);
      } else if (isKept) {
        await texts.correct(locale, {});
        await store.remove(localeName(locale));
      }
      log.info('Localizely localization update success', tag);
    } catch (error) {
      log.exception(`Localizely localization update failure: ${error}`, error, tag);
    }
  }

  async #useKept(locale: AppLocale): Promise<boolean> {
    const { texts, store, log } = this.#sources;
    try {
      const kept = await store.read(localeName(locale), readTexts);
      if (kept) await texts.correct(locale, kept);
      return kept !== undefined;
    } catch (error) {
      log.exception('Kept texts cannot be read', error, tag);
      return false;
    }
  }
}
