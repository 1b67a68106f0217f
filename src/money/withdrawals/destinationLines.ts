import type { L10NMessage } from '../../core/failures';
import type { WithdrawalDestination } from './withdrawalDestination';

/** Shows only the start and end of long numbers. */
const masked = (number: string): string => (number.length > 8 ? `${number.slice(0, 4)} **** **** ${number.slice(-4)}` : number);

/** Two lines that identify a destination; undefined for types that this version does not know. */
export function destinationLines({ key, parameters }: WithdrawalDestination, message: (text: L10NMessage) => string): readonly string[] {
  const find = (word: string) => parameters.find(({ title }) => title.l10NKey.includes(word));
  const lines = (): readonly (string | undefined)[] => {
    switch (key.toLowerCase()) {
      case 'bank':
        return [find('beneficiary_bank')?.value, masked(find('bank_account')?.value ?? '')];
      case 'skrill':
      case 'neteller': {
        const email = find('email');
        return [email && message(email.title), email?.value];
      }
      default:
        return [];
    }
  };
  return lines().flatMap((line) => (line ? [line] : []));
}
