import list from '../../assets/countries.json';

export interface Country {
  readonly id: number;
  readonly name: string;
  readonly shortCode: string;
  readonly longCode: string;
  readonly phoneCode: string;
  readonly isBlocked: boolean;
}

export const countries: readonly Country[] = list;

export function countryById(id: number | null): Country | undefined {
  return countries.find((country) => country.id === id);
}
