import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import type { RunningRequest } from '../model/orderActions';
import { requestName } from './orderTexts';

interface Props {
  readonly request: RunningRequest | undefined;
}

/** Asks for patience if the response to an order is late. */
export function RequestNotice({ request }: Props) {
  const { t } = useTexts();
  return request?.isLate && <Notice isReply>{t('payment_under_way', { payment: requestName(request.request, t) })}</Notice>;
}
