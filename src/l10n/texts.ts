import { BehaviorSubject } from 'rxjs';
import type { L10NMessage } from '../app/core/failures';
import { setFormatLocale } from './formatLocale';
import { type AppLocale, localeName } from './locale';
import type english from './messages/en.json';
import { placeholders } from './placeholders';

export type MessageKey = keyof typeof english;

type Placeholders = typeof placeholders;

/** The brand is the app's own business: no caller gives it. */
type Names<Key extends keyof Placeholders> = Exclude<Placeholders[Key][number], 'appType'>;

/** Exactly the arguments that the message has. */
export type MessageArgs<Key extends MessageKey> = Key extends keyof Placeholders
  ? [Names<Key>] extends [never]
    ? []
    : [args: { readonly [Name in Names<Key>]: string | number }]
  : [];

export type Translate = <Key extends MessageKey>(key: Key, ...args: MessageArgs<Key>) => string;

type Values = Readonly<Record<string, string | number>>;
type Catalogue = ReadonlyMap<string, string>;

export interface TextSources {
  /** Gives the texts of one locale by its catalogue's name. */
  readonly fetchCatalogue: (name: string) => Promise<Readonly<Record<string, string>>>;
  readonly brand: string;
}

/** The app's texts in the language in use. */
export class Texts {
  readonly locale: BehaviorSubject<AppLocale>;
  readonly #sources: TextSources;
  #catalogue: Catalogue = new Map();

  constructor(sources: TextSources, locale: AppLocale = { language: 'en' }) {
    this.#sources = sources;
    this.locale = new BehaviorSubject(locale);
  }

  /** Changes the language as soon as its texts are there. */
  async use(locale: AppLocale): Promise<void> {
    this.#catalogue = new Map(Object.entries(await this.#sources.fetchCatalogue(localeName(locale))));
    setFormatLocale(locale);
    this.locale.next(locale);
  }

  text: Translate = (key, ...[args]) => this.#find(key, args) ?? '';

  /** A text that a server or a failure names by key; its own English text where the key is unknown. */
  message = ({ l10NKey, defaultValue, args = [] }: L10NMessage): string => {
    const names: readonly string[] = (placeholders as Readonly<Record<string, readonly string[]>>)[l10NKey] ?? [];
    return this.#find(l10NKey, Object.fromEntries(names.map((name, i) => [name, args[i] ?? '']))) || defaultValue;
  };

  #find(key: string, args?: Values): string | undefined {
    const text = this.#catalogue.get(key);
    if (text === undefined || !(key in placeholders)) return text;
    const values: Values = { ...args, appType: this.#sources.brand };
    return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder));
  }
}
