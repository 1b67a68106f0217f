import { AmountVisibility } from '../../accounts/model/amountVisibility';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { MaskedText } from '../../design/text/MaskedText';
import { maskMoney } from '../model/maskMoney';

/** A text of the broker. Its amounts are masked while amounts are hidden. */
export function NotificationText({ children }: { readonly children: string }) {
  const isShown = useValue(useService(AmountVisibility).isShown$);
  return <MaskedText>{isShown ? children : maskMoney(children)}</MaskedText>;
}
