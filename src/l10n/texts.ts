import { BehaviorSubject } from 'rxjs';
import type { L10NMessage } from '../core/failures';
import type { Brand } from './brand';
import { setFormatLocale } from './formatLocale';
import { isolated } from './isolated';
import { type AppLocale, isSameLocale, localeLanguageTag, localeName, supportedLocales } from './locale';
import type english from './messages/en.json';
import { placeholders } from './placeholders';
import { isPlain, type Message, type MessageValues, namesIn, plainMessage } from './plainMessage';
import type { richMessage } from './richMessage';

export type MessageKey = keyof typeof english;

type Placeholders = typeof placeholders;

/** The brand is the app's own business: no caller gives it. */
type Names<Key extends keyof Placeholders> = Exclude<Placeholders[Key][number], 'appType'>;

/** Exactly the arguments that the message has. */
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
  /** The texts of one locale, by the name of its catalogue. */
  readonly fetchCatalogue: (name: string) => Promise<CatalogueTexts>;
  readonly brand: Brand;
  /** What `@@name@@` in a text stands for: hosts, server names, bank details. */
  readonly settings: Readonly<Record<string, string | undefined>>;
}

const argumentsOf: ReadonlyMap<string, readonly string[]> = new Map(Object.entries(placeholders));

/** The app's texts in the language in use. */
export class Texts {
  readonly locale = new BehaviorSubject<AppLocale>(supportedLocales[0]);
  /** What screens read; a new one whenever a text may read differently than before. */
  readonly inUse: BehaviorSubject<TextsInUse>;

  readonly #sources: TextSources;
  /** A literal text stands as it is, so that it costs one look into this map. */
  #catalogue: ReadonlyMap<string, string | Message> = new Map();
  #richMessage: typeof richMessage | undefined;
  #preparation: Promise<void> | undefined;

  constructor(sources: TextSources) {
    this.#sources = sources;
    this.inUse = new BehaviorSubject(this.#view());
  }

  /** Changes the language as soon as its texts are there. */
  async use(locale: AppLocale): Promise<void> {
    const texts = await this.#sources.fetchCatalogue(localeName(locale));
    const tag = localeLanguageTag(locale);
    this.#catalogue = new Map(
      Object.entries(texts).map(([key, raw]) => {
        const text = isolated(this.#complete(raw), locale);
        return [key, argumentsOf.has(key) ? this.#message(text, tag) : text];
      }),
    );
    setFormatLocale(locale);
    this.locale.next(locale);
    this.#changed();
  }

  /** Puts corrected texts before the app's own. One that does not fit its message is left out. */
  async correct(locale: AppLocale, corrections: CatalogueTexts): Promise<void> {
    const texts = Object.entries(corrections);
    if (!texts.every(([, text]) => isPlain(text))) await this.loadRichMessages();
    if (!isSameLocale(locale, this.locale.value)) return;
    const catalogue = new Map(this.#catalogue);
    for (const [key, text] of texts) {
      const own = catalogue.get(key);
      const fitting = own === undefined ? undefined : this.#correction(key, isolated(this.#complete(text), locale), own);
      if (fitting !== undefined) catalogue.set(key, fitting);
    }
    this.#catalogue = catalogue;
    this.#changed();
  }

  /** Fetches what plurals and selects need; until then such a text is empty. */
  loadRichMessages(): Promise<void> {
    this.#preparation ??= import('./richMessage').then(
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
    return typeof entry === 'function' ? entry({ ...args, appType: this.#sources.brand }) : (entry ?? '');
  };

  /** A text that a server or a failure names by its key. Its own English text stands in for an unknown key and for missing arguments. */
  readonly message = ({ l10NKey, defaultValue, args = [] }: L10NMessage): string => {
    const entry = this.#catalogue.get(l10NKey);
    const own = isolated(defaultValue, this.locale.value);
    if (typeof entry !== 'function') return entry || own;
    const names = argumentsOf.get(l10NKey)?.filter((name) => name !== 'appType') ?? [];
    if (args.length < names.length) return own;
    const values: MessageValues = Object.fromEntries(names.map((name, i) => [name, args[i] ?? '']));
    return entry({ ...values, appType: this.#sources.brand }) || own;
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
      try {
        return message(values);
      } catch {
        return typeof own === 'string' ? own : own(values);
      }
    };
    return typeof own === 'string' ? safe({}) : safe;
  }

  /** A text with a setting that this build lacks is no text at all. */
  #complete(text: string): string {
    if (!text.includes('@@')) return text;
    let isComplete = true;
    const complete = text.replace(/(https:\/\/)?@@(\w+)@@/g, (_, scheme: string | undefined, name: string) => {
      const value = this.#sources.settings[name];
      isComplete &&= Boolean(value);
      // A host may also be a path on the app's own address.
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
