import type { Decimal } from '../../core/decimal';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { MaskedText } from '../../design/text/MaskedText';
import type { MoneyUnit } from '../model/account';
import { accountMoney } from '../model/accountText';
import { AmountVisibility, maskAmounts } from '../model/amountVisibility';

/** A text with amounts of the user's money. Masked while amounts are hidden. */
export function AmountText({ children }: { readonly children: string }) {
  const isShown = useValue(useService(AmountVisibility).isShown$);
  return <MaskedText>{maskAmounts(children, isShown)}</MaskedText>;
}

/** An amount of the user's money. Masked while amounts are hidden. */
export const Amount = ({ of, value }: { readonly of: MoneyUnit; readonly value: Decimal | undefined }) => (
  <AmountText>{accountMoney(of, value)}</AmountText>
);
