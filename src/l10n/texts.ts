import { BehaviorSubject } from 'rxjs';
import { fetchCode } from '../core/async/fetchCode';
import type { L10NMessage } from '../core/failures';
import { type Brand, textBrandOf } from './brand';
import { setFormatLocale } from './formatLocale';
import { isolated } from './isolated';
import { keepLinks } from './keepLinks';
import { type AppLocale, isSameLocale, localeLanguageTag, localeName, supportedLocales } from './locale';
import type english from './messages/en.json';
import { placeholders } from './placeholders';
import { isPlain, type Message, type MessageValues, namesIn, plainMessage } from './plainMessage';
import type { richMessage } from './richMessage';

export type MessageKey = keyof typeof english;

type Placeholders = typeof placeholders;

/** The brand is filled in automatically. */
type Names<Key extends keyof Placeholders> = Exclude<Placeholders[Key][number], 'appType'>;

/** Exactly the arguments of the message. */
type MessageArgs<Key extends MessageKey> = Key extends keyof Placeholders
  ? [Names<Key>] extends [never]
    ? []
    : [args: { readonly [Name in Names<Key>]: string | number }]
  : [];

export type Translate = <Key extends MessageKey>(key: Key, ...args: MessageArgs<Key>) => string;

export interface TextsInUse {
  readonly t: Translate;
  readonly message: (message: L10NMessage) => string;
  readonly locale: AppLocale;
}

export type CatalogueTexts = Readonly<Record<string, string>>;

interface TextSources {
  /** Texts of one locale, by catalogue name. */
  readonly fetchCatalogue: (name: string) => Promise<CatalogueTexts>;
  readonly brand: Brand;
  /** Replacements for `@@name@@`: hosts, server names, bank details. */
  readonly settings: Readonly<Record<string, string | undefined>>;
  /** Whether the developers receive reports of errors. Some texts say so. */
  readonly areErrorsReported?: () => boolean;
}

/** They tell the user that a report was sent. */
const reports: ReadonlySet<string> = new Set([
  'no_data_to_transform_exception',
  'request_canceled_exception',
  'response_transform_exception',
  'unexpected_response_exception',
  'unknown_error',
]);
const withoutReport: MessageKey = 'get_notifications_error';

const argumentsOf: ReadonlyMap<string, readonly string[]> = new Map(Object.entries(placeholders));

/** The texts of the current language. */
export class Texts {
  readonly locale = new BehaviorSubject<AppLocale>(supportedLocales[0]);
  /** Emits a new object whenever texts may have changed, so that screens render again. */
  readonly inUse: BehaviorSubject<TextsInUse>;

  readonly #sources: TextSources;
  /** Texts without arguments are stored as strings, so that they need only one lookup. */
  #catalogue: ReadonlyMap<string, string | Message> = new Map();
  /** The same without corrections. */
  #built = this.#catalogue;
  #richMessage: typeof richMessage | undefined;
  #preparation: Promise<void> | undefined;

  constructor(sources: TextSources) {
    this.#sources = sources;
    this.inUse = new BehaviorSubject(this.#view());
  }

  /** Switches the language once its texts are loaded. */
  async use(locale: AppLocale): Promise<void> {
    const texts = await this.#sources.fetchCatalogue(localeName(locale));
    const tag = localeLanguageTag(locale);
    this.#built = new Map(
      Object.entries(texts).map(([key, raw]) => {
        const text = isolated(this.#complete(raw), locale);
        return [key, argumentsOf.has(key) ? this.#message(text, tag) : text];
      }),
    );
    this.#catalogue = this.#built;
    setFormatLocale(locale);
    this.locale.next(locale);
    this.#changed();
  }

  /** Overrides texts with corrections, in place of all earlier ones. One that does not fit its message is ignored. */
  async correct(locale: AppLocale, corrections: CatalogueTexts): Promise<void> {
    const texts = Object.entries(corrections);
    if (!texts.every(([, text]) => isPlain(text))) await this.loadRichMessages();
    if (!isSameLocale(locale, this.locale.value)) return;
    const catalogue = new Map(this.#built);
    for (const [key, text] of texts) {
      const own = catalogue.get(key);
      const fitting = own === undefined ? undefined : this.#correction(key, isolated(this.#complete(text), locale), own);
      if (fitting !== undefined) catalogue.set(key, fitting);
    }
    this.#catalogue = catalogue;
    this.#changed();
  }

  /** Loads the formatter for plurals and selects. Until then such texts are empty. */
  loadRichMessages(): Promise<void> {
    this.#preparation ??= fetchCode(() => import('./richMessage')).then(
      (module) => {
        this.#richMessage = module.richMessage;
        this.#changed();
      },
      () => {
        this.#preparation = undefined;
      },
    );
    return this.#preparation;
  }

  readonly text: Translate = (key, ...[args]) => {
    const entry = this.#catalogue.get(key);
    return typeof entry === 'function' ? entry({ ...args, appType: textBrandOf(this.#sources.brand) }) : (entry ?? '');
  };

  /** A text that a server or failure names by key. Its English text is used for unknown keys and missing arguments. */
  readonly message = ({ l10NKey, defaultValue, args = [], reason }: L10NMessage): string => {
    const isUntrue = reports.has(l10NKey) && this.#sources.areErrorsReported?.() === false;
    const entry = this.#catalogue.get(isUntrue ? withoutReport : l10NKey);
    const own = isolated(defaultValue, this.locale.value);
    if (typeof entry !== 'function') return entry || own;
    const names = argumentsOf.get(l10NKey)?.filter((name) => name !== 'appType') ?? [];
    const given = reason ? [...args, this.message(reason)] : args;
    if (given.length < names.length) return own;
    const values: MessageValues = Object.fromEntries(names.map((name, i) => [name, given[i] ?? '']));
    return entry({ ...values, appType: textBrandOf(this.#sources.brand) }) || own;
  };

  #message(text: string, tag: string): Message {
    if (isPlain(text)) return plainMessage(text);
    let message: Message | undefined;
    return (values) => {
      message ??= this.#richMessage?.(text, tag);
      if (!message) void this.loadRichMessages();
      return message?.(values) ?? '';
    };
  }

  #correction(key: string, text: string, own: string | Message): string | Message | undefined {
    const names = argumentsOf.get(key) ?? [];
    if (isPlain(text) && !namesIn(text).every((name) => names.includes(name))) return undefined;
    const message = this.#message(text, localeLanguageTag(this.locale.value));
    const safe: Message = (values) => {
      const ownText = typeof own === 'string' ? own : own(values);
      try {
        // Empty while the formatter is missing.
        return keepLinks(message(values), ownText) || ownText;
      } catch {
        return ownText;
      }
    };
    return typeof own === 'string' ? safe({}) : safe;
  }

  /** Fills in settings. Without one, a link loses its target, and any other text that contains it is empty. */
  #complete(text: string): string {
    if (!text.includes('@@')) return text;
    let isComplete = true;
    const { settings } = this.#sources;
    const isMissing = (target: string): boolean => [...target.matchAll(/@@(\w+)@@/g)].some(([, name = '']) => !settings[name]);
    const reachable = text.replace(/"[^"]*@@[^"]*"/g, (target) => (isMissing(target) ? '""' : target));
    const complete = reachable.replace(/(https:\/\/)?@@(\w+)@@/g, (_, scheme: string | undefined, name: string) => {
      const value = settings[name];
      isComplete &&= Boolean(value);
      // A host can also be a path on the app's own address.
      return value?.startsWith('/') ? value : `${scheme ?? ''}${value}`;
    });
    return isComplete ? complete : '';
  }

  #changed(): void {
    this.inUse.next(this.#view());
  }

  #view(): TextsInUse {
    return { t: (key, ...args) => this.text(key, ...args), message: (message) => this.message(message), locale: this.locale.value };
  }
}
