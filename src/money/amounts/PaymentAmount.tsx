import { currencySign, currencyWord } from '../../accounts/model/account';
import { accountMoney, amountWithCurrency } from '../../accounts/model/accountText';
import { currencyDigits } from '../../core/currencyDigits';
import { ErrorView } from '../../design/feedback/ErrorView';
import type { FieldBinding } from '../../design/form/useForm';
import { formatMoney } from '../../l10n/money';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';
import type { UserVerificationFlow } from '../../verification/model/moneyRules';
import { MoneyNoticeCard } from '../../verification/pieces/MoneyNoticeCard';
import { arrivalOf, boundsOf, faultOf, isPossible, type PaymentForm } from '../model/paymentForm';
import { paymentObstacle } from '../model/paymentObstacle';
import { rateText } from '../model/rateText';
import { AmountCard, type LimitBreach } from './AmountCard';
import { AmountSkeleton } from './AmountSkeleton';
import { CurrencyMark } from './CurrencyMark';
import { OtherAmount } from './OtherAmount';

interface Props {
  readonly form: PaymentForm;
  readonly field: FieldBinding<string>;
  readonly user: User | undefined;
  /** While the form is being submitted. */
  readonly isDisabled: boolean;
  readonly onRetry: () => unknown;
  readonly onStep: (flow: UserVerificationFlow) => Promise<unknown>;
}

/** The amount to send, its limits and what arrives; or the reason why no money can be moved. */
export function PaymentAmount({ form, field, user, isDisabled, onRetry, onStep }: Props) {
  const { t } = useTexts();
  const { kind, from, limits, failure } = form;
  if (failure !== undefined) return <ErrorView failure={failure} onRetry={onRetry} />;
  if (!limits) return <AmountSkeleton />;
  if (!isPossible(form)) return <MoneyNoticeCard notice={paymentObstacle(form, user)} onStep={onStep} />;

  const { max } = boundsOf(form);
  const fault = faultOf(form);
  const breach = (): LimitBreach | undefined => {
    if (fault?.kind !== 'max' && fault?.kind !== 'min') return undefined;
    const { kind: bound, limit } = fault;
    const shownLimit = amountWithCurrency(from, limit);
    return { limit, shownLimit, text: t(`${kind}_${bound}_amount_warning_message`, { amount: shownLimit }) };
  };

  return (
    <AmountCard
      label={t(`${kind}_amount_field_placeholder_normal`)}
      value={field.value}
      currency={currencySign(from)}
      onChange={field.onChange}
      unit={<CurrencyMark code={currencyWord(from)} />}
      max={max && { amount: max, text: t(`${kind}_amount_field_placeholder_floating`, { amount: accountMoney(from, max) }) }}
      breach={breach()}
      error={
        fault?.kind === 'fraction'
          ? t(kind === 'transfer' ? 'transfer_amount_is_not_integer_warning_message' : 'amount_without_decimals')
          : field.error
      }
      isDisabled={isDisabled}
    >
      <Arriving form={form} onRetry={() => field.onChange(field.value)} />
    </AmountCard>
  );
}

function Arriving({ form, onRetry }: { readonly form: PaymentForm; readonly onRetry: () => void }) {
  const { t } = useTexts();
  const { kind, from, to } = form;
  const [given, received] = [currencyWord(from), currencyWord(to)];
  const arrival = arrivalOf(form);
  if (arrival.status === 'none') return null;
  const { rate, commission } = arrival.status === 'done' ? arrival : {};
  return (
    <OtherAmount
      label={t(kind === 'withdraw' ? 'withdraw_you_withdraw' : 'transfer_you_receive')}
      status={arrival.status}
      amount={arrival.status === 'done' ? formatMoney(arrival.amount, { digits: currencyDigits(currencySign(to)) }) : undefined}
      rate={rate && given !== received ? rateText(given, rate, received) : undefined}
      commission={commission}
      currency={received}
      unit={<CurrencyMark code={received} />}
      onRetry={onRetry}
    />
  );
}
