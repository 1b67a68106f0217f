import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import type { RunningRequest } from '../model/orderActions';
import { outcomeUnknown } from '../model/tradingFailures';
import { requestName } from './orderTexts';

interface Props {
  readonly request: RunningRequest | undefined;
}

/** Asks for patience if the response to an order is late or lost. */
export function RequestNotice({ request }: Props) {
  const { t, message } = useTexts();
  if (request?.state === 'unsure') return <Notice isReply>{message(outcomeUnknown)}</Notice>;
  return request?.state === 'late' && <Notice isReply>{t('payment_under_way', { payment: requestName(request.request, t) })}</Notice>;
}
