import type { Client } from '../clients/state';

export const destinationTitles = { bank: 'Bank', skrill: 'Skrill', neteller: 'Neteller' } as const;
export type Destination = keyof typeof destinationTitles;

const seedBank = { name: 'First Bank', number: 'GB33BUKB20201555555555' };

/** Destinations for the client's withdrawals. */
export function destinationsJson(client: Client): object[] {
  return (Object.keys(destinationTitles) as Destination[])
    .filter((key) => client.destinations.includes(key))
    .map((key) => ({
      key,
      title: destinationTitles[key],
      titleLocalization: { key: `withdrawal_destination_type_${key}` },
      currency: 'USD',
      parameters: key === 'bank' ? bankLines(client) : [emailLine(key, client.email)],
    }));
}

function bankLines({ documents }: Client): object[] {
  const { name, number } = documents.findLast(({ bank }) => bank?.name && bank.number)?.bank ?? seedBank;
  return [
    {
      title: 'Beneficiary bank',
      titleLocalization: { key: 'withdrawal_field_title_bank_beneficiary_bank' },
      value: name,
    },
    {
      title: 'Bank account number',
      titleLocalization: { key: 'withdrawal_field_title_bank_bank_account_number_or_international_bank_account' },
      value: number,
    },
  ];
}

function emailLine(key: 'skrill' | 'neteller', value: string): object {
  return {
    title: `Your e-mail registered in ${destinationTitles[key]}`,
    titleLocalization: { key: `withdrawal_field_title_${key}_your_email_is_registered_in_${key}` },
    value,
  };
}
