import type { L10NMessage } from '../../core/failures';
import type { WithdrawalDestination } from './withdrawalDestination';

/** Enough of a long number to know it by. */
const masked = (number: string): string => (number.length > 8 ? `${number.slice(0, 4)} **** **** ${number.slice(-4)}` : number);

/** The two lines by which the client knows a destination; none for a kind that this version does not know. */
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
