import { type Observable, type Subscription, take } from 'rxjs';
import { fetchCode } from '../core/async/fetchCode';
import { retry } from '../core/async/retry';
import { Sequencer } from '../core/async/sequencer';
import { type AppLocale, isSameLocale, supportedLocales } from './locale';
import type { Texts } from './texts';

/** Owns the current language. Changes run in sequence. */
export class LocaleChoice {
  readonly #texts: Texts;
  /** Moments at which missing texts can be fetched again. */
  readonly #wakeUps: Observable<unknown>;
  readonly #queue = new Sequencer();
  #wanted: AppLocale;
  #waiting: Subscription | undefined;

  /** `texts` are loaded already. */
  constructor(texts: Texts, wakeUps: Observable<unknown>) {
    this.#texts = texts;
    this.#wakeUps = wakeUps;
    this.#wanted = this.currentLocale;
  }

  /** Resolves when texts are available: English if the catalogue of the first language cannot be loaded, until it can. */
  static async start(texts: Texts, first: AppLocale, wakeUps: Observable<unknown>): Promise<LocaleChoice> {
    const [english] = supportedLocales;
    const isThere = await texts.use(first).then(
      () => true,
      () => false,
    );
    // Without texts there is no app, so a short network failure is retried.
    if (!isThere) await retry(() => texts.use(english), { delays: [500, 2000] });
    const choice = new LocaleChoice(texts, wakeUps);
    if (!isThere) choice.#waitFor(first);
    return choice;
  }

  get currentLocale(): AppLocale {
    return this.#texts.locale.value;
  }

  /** The current locale, then every change. */
  get locales(): Observable<AppLocale> {
    return this.#texts.locale;
  }

  /**
   * Resolves when the texts are shown in the new language. Rejects if they cannot be loaded; they are then fetched when the
   * network is back.
   */
  setLocale(locale: AppLocale): Promise<void> {
    this.#wanted = locale;
    this.#waiting?.unsubscribe();
    return this.#queue.run(async () => {
      if (isSameLocale(locale, this.currentLocale)) return;
      try {
        await fetchCode(() => this.#texts.use(locale));
      } catch (error) {
        if (locale === this.#wanted) this.#waitFor(locale);
        throw error;
      }
    });
  }

  #waitFor(locale: AppLocale): void {
    this.#waiting = this.#wakeUps.pipe(take(1)).subscribe(() => this.setLocale(locale).catch(() => undefined));
  }
}
