import type { Client } from '../clients/state';
import { currencyDigits } from '../market/rates';
import { firstDeposit } from './accountTypes';
import { translated } from './translated';

interface PaymentField {
  readonly key: string;
  readonly title: string;
  readonly titleKey: string;
  /** 0 text, 1 list, 2 country. */
  readonly type: 0 | 1 | 2;
  readonly required: boolean;
  readonly defaultValue?: (client: Client) => string;
  readonly values?: readonly (readonly [key: string, value: string])[];
}

export interface PaymentSystem {
  readonly id: number;
  readonly title: string;
  readonly category: { readonly id: number; readonly title: string; readonly sortOrder: number } | undefined;
  readonly min: string;
  readonly max: string;
  readonly currencies: readonly [string, ...string[]];
  readonly description: string;
  readonly staticView: string | null;
  readonly fields: readonly PaymentField[];
  /** What precedes the payment page: a check or a rejection. */
  readonly first?: 'liveness' | 'documents' | 'refusal';
  /** Its payment page is on another site, which forbids frames. */
  readonly isOutside?: boolean;
}

const card = { id: 2, title: 'Bank card', sortOrder: 1 };
const transfer = { id: 3, title: 'Bank transfer', sortOrder: 2 };
const wallets = { id: 4, title: 'E-wallets', sortOrder: 3 };

const firstName: PaymentField = {
  key: 'firstName',
  title: 'First name',
  titleKey: 'payment_provider_field_first_name',
  type: 0,
  required: true,
  defaultValue: (client) => client.firstName,
};
const bank: PaymentField = {
  key: 'bank',
  title: 'Bank',
  titleKey: 'payment_provider_field_bank',
  type: 1,
  required: true,
  defaultValue: () => 'b1',
  values: [
    ['b1', 'First Bank'],
    ['b2', 'Second Bank'],
  ],
};
const country: PaymentField = {
  key: 'billCountry',
  title: 'Billing country',
  titleKey: 'payment_provider_field_bill_country',
  type: 2,
  required: true,
};
const state: PaymentField = {
  key: 'billState',
  title: 'Billing state',
  titleKey: 'payment_provider_field_bill_state',
  type: 0,
  required: false,
};
const secondBank: PaymentField = {
  ...bank,
  key: 'secondBank',
  title: 'Second bank',
  titleKey: '',
  required: false,
  defaultValue: () => '',
};

const usual = { category: card, min: firstDeposit, max: '5000', currencies: ['USD'], staticView: null, fields: [] } as const;

const wireDetails = `<h3>Bank details</h3>
<table><tr><td>Bank</td><td>First Bank</td></tr><tr><td>Account</td><td>GB33BUKB20201555555555</td></tr></table>
<p>Write your account number into the reference. The money arrives within three days.</p>`;

export const paymentSystems: readonly PaymentSystem[] = [
  {
    ...usual,
    id: 1,
    title: 'Visa / Mastercard',
    currencies: ['USD', 'EUR', 'GBP'],
    description: 'The money arrives at once.',
    fields: [firstName, bank],
  },
  { ...usual, id: 2, title: 'Card with selfie', description: 'Needs a short check with the camera.', first: 'liveness' },
  { ...usual, id: 3, title: 'Card with documents', description: 'Needs a verified profile.', first: 'documents' },
  { ...usual, id: 4, title: 'Card with name check', description: 'Only for cards in your own name.', first: 'refusal' },
  {
    ...usual,
    id: 5,
    title: 'Local bank',
    category: transfer,
    currencies: ['MYR', 'THB', 'VND'],
    description: 'Pay with your bank in your own currency.',
    fields: [firstName, bank, country, state, secondBank],
  },
  { ...usual, id: 6, title: 'Wire transfer', category: transfer, description: 'Takes up to three days.', staticView: wireDetails },
  { ...usual, id: 7, title: 'Skrill', category: wallets, description: 'The money arrives at once.', isOutside: true },
  { ...usual, id: 8, title: 'Voucher', category: undefined, min: '5', max: '50', description: 'Pay with a voucher code.' },
];

/** In the account's currency. Small units have higher limits. */
export function depositLimits({ min, max }: PaymentSystem, accountCurrency: string) {
  const factor = currencyDigits(accountCurrency) === 0 ? 100 : 1;
  return { minAmount: String(Number(min) * factor), maxAmount: String(Number(max) * factor) };
}

export function paymentSystemJson(
  system: PaymentSystem,
  accountCurrency: string,
  language: string,
  currency: string = system.currencies[0],
): object {
  const { category } = system;
  return {
    id: system.id,
    ...(category && { category: { ...category, title: translated(category.title, language) } }),
    recommended: system.id === 1,
    title: system.title,
    ...depositLimits(system, accountCurrency),
    accountCurrency,
    defaultPaymentCurrency: currency,
    paymentCurrencies: system.currencies,
    sortOrder: system.id,
  };
}

export function paymentFormJson(
  system: PaymentSystem,
  client: Client,
  accountCurrency: string,
  language: string,
  currency?: string,
): object {
  return {
    ...paymentSystemJson(system, accountCurrency, language, currency),
    description: system.description,
    descriptionLocalization: { key: '' },
    staticView: system.staticView,
    fields: system.fields.map(({ key, title, titleKey, type, required, defaultValue, values }) => ({
      key,
      title,
      titleLocalization: { key: titleKey },
      type,
      defaultValue: defaultValue?.(client) ?? null,
      required,
      values: values?.map(([valueKey, value]) => ({ key: valueKey, value, valueLocalization: { key: '' } })) ?? null,
    })),
  };
}
