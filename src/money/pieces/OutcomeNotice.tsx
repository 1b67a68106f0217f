import { outcomeUnknown } from '../../core/lostAnswer';
import { useValue } from '../../core/state/useHolder';
import { Notice } from '../../design/feedback/Notice';
import { useTexts } from '../../l10n/useTexts';
import type { MoneySender } from '../model/moneySender';

/** While nobody knows whether the last movement was carried out: it must not be sent again. */
export function OutcomeNotice({ sender }: { readonly sender: Pick<MoneySender, 'state'> }) {
  const { message } = useTexts();
  return useValue(sender.state) === 'unsure' ? <Notice>{message(outcomeUnknown)}</Notice> : null;
}
