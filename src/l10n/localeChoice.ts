import { type Observable, type Subscription, take } from 'rxjs';
import { fetchCode } from '../core/async/fetchCode';
import { retry } from '../core/async/retry';
import { Sequencer } from '../core/async/sequencer';
import { type AppLocale, isSameLocale, supportedLocales } from './locale';
import type { Texts } from './texts';

/** Owns the language in use. Changes run one after another, in the order in which they were asked for. */
export class LocaleChoice {
  readonly #texts: Texts;
  /** Moments at which missing texts may be had. */
  readonly #wakeUps: Observable<unknown>;
  readonly #queue = new Sequencer();
  #wanted: AppLocale;
  #waiting: Subscription | undefined;

  /** The texts speak a language already. */
  constructor(texts: Texts, wakeUps: Observable<unknown>) {
    this.#texts = texts;
    this.#wakeUps = wakeUps;
    this.#wanted = this.currentLocale;
  }

  /** Ready with the first language's texts. English stands in for a catalogue that does not arrive, until it does. */
  static async start(texts: Texts, first: AppLocale, wakeUps: Observable<unknown>): Promise<LocaleChoice> {
    const [english] = supportedLocales;
    const isThere = await texts.use(first).then(
      () => true,
      () => false,
    );
    // Without any texts there is no app: a line that breaks for a moment is waited for.
    if (!isThere) await retry(() => texts.use(english), { delays: [500, 2000] });
    const choice = new LocaleChoice(texts, wakeUps);
    if (!isThere) choice.#waitFor(first);
    return choice;
  }

  get currentLocale(): AppLocale {
    return this.#texts.locale.value;
  }

  /** The current locale, then every one that takes its place. */
  get locales(): Observable<AppLocale> {
    return this.#texts.locale;
  }

  /** Done when the app speaks the language. Fails when its texts cannot be had now: then they follow when the line is back. */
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
