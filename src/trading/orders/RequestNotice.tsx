import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import { outcomeUnknown } from '../model/lostAnswer';
import type { RequestState } from '../model/orderActions';

interface Props {
  readonly request: RequestState | undefined;
  /** Name of the instrument. */
  readonly symbol: string;
}

/** Asks for patience if the response to an order is late or lost. */
export function RequestNotice({ request, symbol }: Props) {
  const { t, message } = useTexts();
  if (request === 'unsure') return <Notice isReply>{message(outcomeUnknown)}</Notice>;
  return request === 'late' && <Notice isReply>{t('payment_under_way', { payment: symbol })}</Notice>;
}
