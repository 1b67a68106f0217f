import type { Observable } from 'rxjs';
import { type AppLocale, isSameLocale, supportedLocales } from './locale';
import type { Texts } from './texts';

/** Owns the language in use. Changes run one after another, in the order in which they were asked for. */
export class LocaleChoice {
  readonly #texts: Texts;
  #last: Promise<void> = Promise.resolve();

  /** The texts speak a language already. */
  constructor(texts: Texts) {
    this.#texts = texts;
  }

  /** Ready with the first language's texts. English stands in for a catalogue that does not arrive. */
  static async start(texts: Texts, first: AppLocale): Promise<LocaleChoice> {
    await texts.use(first).catch(() => texts.use(supportedLocales[0]));
    return new LocaleChoice(texts);
  }

  get currentLocale(): AppLocale {
    return this.#texts.locale.value;
  }

  /** The current locale, then every one that takes its place. */
  get locales(): Observable<AppLocale> {
    return this.#texts.locale;
  }

  /** Done when the app speaks the language; fails, and leaves everything as it was, when its texts cannot be had. */
  setLocale(locale: AppLocale): Promise<void> {
    const change = this.#last.then(async () => {
      if (!isSameLocale(locale, this.currentLocale)) await this.#texts.use(locale);
    });
    this.#last = change.catch(() => undefined);
    return change;
  }
}
