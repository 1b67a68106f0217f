import { outcomeUnknown } from '../../core/lostAnswer';
import { useValue } from '../../core/state/useHolder';
import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import type { MoneySender } from '../model/moneySender';

/** Shown while the outcome of the last payment is unknown: it must not be repeated. */
export function OutcomeNotice({ sender }: { readonly sender: Pick<MoneySender, 'state'> }) {
  const { message } = useTexts();
  return useValue(sender.state) === 'unsure' ? <Notice>{message(outcomeUnknown)}</Notice> : null;
}
