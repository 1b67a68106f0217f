import type { TradingAccount } from '../../accounts/model/account';
import { currencyDigits } from '../../core/currencyDigits';
import { type Decimal, round } from '../../core/decimal';
import type { L10NMessage } from '../../core/failures';
import { enumOrFirst, optional, optionalBool, optionalList, optionalText, required } from '../../core/wire/json';
import { requiredDecimal } from '../../core/wire/readDecimal';
import { readMessage } from '../../core/wire/readMessage';
import { currencyOf, type PaymentCurrency, readCurrency } from '../model/currency';

export interface PaymentSystemCategory {
  readonly id: number;
  readonly title: L10NMessage;
  readonly sortOrder: number;
}

/** A payment method. */
export interface PaymentServiceProvider {
  readonly id: number;
  readonly category: PaymentSystemCategory;
  readonly recommended: boolean;
  readonly title: L10NMessage;
  /** In the account's currency, like the maximum. Both are rounded to its decimals, so that they can be typed. */
  readonly minAmount: Decimal;
  readonly maxAmount: Decimal;
  readonly accountCurrency: PaymentCurrency;
  readonly defaultPaymentCurrency: PaymentCurrency | undefined;
  readonly paymentCurrencies: readonly PaymentCurrency[];
  readonly sortOrder: number;
}

const paymentProviderFieldTypes = ['text', 'dropDownList', 'country'] as const;
type PaymentProviderFieldType = (typeof paymentProviderFieldTypes)[number];

interface PaymentProviderFieldOption {
  readonly key: string;
  readonly value: L10NMessage;
}

/** An additional field of a payment method. */
export interface PaymentProviderField {
  readonly key: string;
  readonly title: L10NMessage;
  readonly type: PaymentProviderFieldType;
  readonly defaultValue: string;
  readonly values: readonly PaymentProviderFieldOption[];
  readonly required: boolean;
}

export interface PaymentServiceProviderDetails extends PaymentServiceProvider {
  /** HTML of the payment service, shown instead of a form. */
  readonly staticView: string | undefined;
  readonly fields: readonly PaymentProviderField[];
  readonly description: L10NMessage;
}

const others: PaymentSystemCategory = {
  id: 1,
  title: { l10NKey: 'payment_systems_category_others', defaultValue: 'Other' },
  sortOrder: 999,
};

const plain = (value: unknown, key: string): L10NMessage => ({ l10NKey: '', defaultValue: required(value, 'string', key) });

function readCategory(value: unknown): PaymentSystemCategory {
  const json = optional(value, 'map', 'category');
  if (!json) return others;
  const category = {
    id: required(json.id, 'int', 'category.id'),
    title: plain(json.title, 'category.title'),
    sortOrder: required(json.sortOrder, 'int', 'category.sortOrder'),
  };
  return category.id === others.id ? others : category;
}

type Account = Pick<TradingAccount, 'currency'>;

export function readProvider(value: unknown, account: Account): PaymentServiceProvider {
  const json = required(value, 'map', 'provider');
  const accountCurrency = readCurrency(json.accountCurrency) ?? currencyOf(account.currency);
  const digits = currencyDigits(accountCurrency.code);
  return {
    id: required(json.id, 'int', 'id'),
    category: readCategory(json.category),
    recommended: optionalBool(json.recommended, 'recommended') ?? false,
    title: plain(json.title, 'title'),
    minAmount: round(requiredDecimal(json.minAmount, 'minAmount'), digits, 'up'),
    maxAmount: round(requiredDecimal(json.maxAmount, 'maxAmount'), digits, 'down'),
    accountCurrency,
    defaultPaymentCurrency: readCurrency(json.defaultPaymentCurrency),
    paymentCurrencies: (optionalList(json.paymentCurrencies, readCurrency) ?? []).filter((currency) => currency !== undefined),
    sortOrder: required(json.sortOrder, 'int', 'sortOrder'),
  };
}

function readFieldType(value: unknown): PaymentProviderFieldType {
  const named = (paymentProviderFieldTypes as readonly unknown[]).indexOf(value);
  return enumOrFirst(named < 0 ? value : named, paymentProviderFieldTypes, 'asEnum');
}

function readField(value: unknown): PaymentProviderField {
  const json = required(value, 'map', 'field');
  return {
    key: optionalText(json.key, 'key') ?? '',
    title: readMessage(json.title, json.titleLocalization),
    type: readFieldType(json.type),
    defaultValue: optionalText(json.defaultValue, 'defaultValue') ?? '',
    values: (optionalList(json.values, (each) => required(each, 'map', 'values')) ?? []).map((option) => ({
      key: optionalText(option.key, 'key') ?? '',
      value: readMessage(option.value, option.valueLocalization),
    })),
    required: optionalBool(json.required, 'required') ?? false,
  };
}

export function readProviderDetails(value: unknown, account: Account): PaymentServiceProviderDetails {
  const json = required(value, 'map', 'provider');
  return {
    ...readProvider(json, account),
    staticView: optionalText(json.staticView, 'staticView') || undefined,
    fields: optionalList(json.fields, readField) ?? [],
    description: readMessage(json.description, json.descriptionLocalization),
  };
}
