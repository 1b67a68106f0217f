import { optional, optionalBool, readableList, required } from '../../core/wire/json';

export interface Country {
  readonly id: number;
  readonly name: string;
  /** Name in the country's own language. */
  readonly localName: string | undefined;
  /** Two letters: `GB`. */
  readonly shortCode: string;
  /** Three letters: `GBR`. */
  readonly longCode: string;
  /** Without a plus; some contain a hyphen: `1-242`. */
  readonly phoneCode: string;
  /** The broker does not accept residents. */
  readonly blocked: boolean;
}

function readCountry(value: unknown): Country {
  const map = required(value, 'map', 'Country');
  return {
    id: required(map.id, 'int', 'Country.id'),
    name: required(map.name, 'string', 'Country.name'),
    localName: optional(map.localName, 'string'),
    shortCode: optional(map.shortCode ?? map.isoCode, 'string') ?? '',
    longCode: optional(map.longCode ?? map.iso3Code, 'string') ?? '',
    phoneCode: optional(map.phoneCode, 'string') ?? '',
    blocked: optionalBool(map.isBlocked ?? map.blocked) ?? false,
  };
}

export const readCountries = (value: unknown): readonly Country[] => readableList(value, readCountry, 'countries');

const toJson = ({ shortCode, longCode, ...rest }: Country): object => ({ ...rest, isoCode: shortCode, iso3Code: longCode });

export const writeCountries = (countries: readonly Country[]): string => JSON.stringify(countries.map(toJson));
