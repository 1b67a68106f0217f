import type { L10NMessage } from '../../core/failures';
import { type FormControl, useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import { type CheckedOrder, checkOrder } from './checkOrder';
import type { OrderEntries, ValidationField } from './orderEntries';

type OrderTexts = Readonly<Record<ValidationField, string>>;

interface Plan {
  readonly entries: OrderEntries;
  /** What was sent is not checked again: after a move of the price, the error would look like a refusal. */
  readonly isSent: boolean;
  readonly onType: (field: ValidationField, text: string) => unknown;
  readonly send: () => unknown;
  readonly refusals?: (error: unknown) => Partial<Readonly<Record<ValidationField, L10NMessage>>> | undefined;
}

const fields = ['quantity', 'pendingPrice', 'takeProfit', 'stopLoss'] as const satisfies readonly ValidationField[];

const forEach = <Value>(of: (field: ValidationField) => Value): Readonly<Record<ValidationField, Value>> => ({
  quantity: of('quantity'),
  pendingPrice: of('pendingPrice'),
  takeProfit: of('takeProfit'),
  stopLoss: of('stopLoss'),
});

/** Fields of a new or changed order. The input is in the holder, because prices change it too. */
export function useOrderForm({ entries, isSent, onType, send, refusals }: Plan): { checked: CheckedOrder; form: FormControl<OrderTexts> } {
  const { message } = useTexts();
  const checked = checkOrder(entries);
  const form = useForm<OrderTexts>({
    values: {
      quantity: entries.quantityText,
      pendingPrice: entries.pendingPriceText,
      takeProfit: entries.takeProfit.text,
      stopLoss: entries.stopLoss.text,
    },
    onChange: (change) => {
      for (const field of fields) if (change[field] !== undefined) onType(field, change[field]);
    },
    checks: forEach((field) => () => {
      const error = isSent ? undefined : checked.errors[field];
      return error && message(error);
    }),
    unfinished: forEach((field) => () => checked.errors[field]?.isUnfinished ?? false),
    send,
    ...(refusals && { refusals }),
  });
  return { checked, form };
}
