import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import { Payments } from '../model/payments';

interface Props {
  /** For forms. True: the form has to wait for another payment, so say it at once, not only when the response is late. */
  readonly isHeldBack?: boolean;
}

/** Names the payment in progress and asks the user not to repeat it. */
export function PaymentNotice({ isHeldBack }: Props) {
  const { t } = useTexts();
  const payment = useValue(useService(Payments).underWay);
  if (!payment || !(payment.isLate || isHeldBack)) return null;
  return <Notice isReply={isHeldBack !== undefined}>{t('payment_under_way', { payment: payment.name })}</Notice>;
}
