import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { useTexts } from '../../l10n/useTexts';
import type { MoneySender } from '../model/moneySender';

interface Props {
  readonly isReady: boolean;
  readonly isBusy: boolean;
  readonly sender: Pick<MoneySender, 'state'>;
}

/** Submits a money form. Busy while any payment is being sent, also from another form. */
export function ConfirmButton({ isReady, isBusy, sender }: Props) {
  const { t } = useTexts();
  const isWorking = useValue(sender.state) !== 'free' || isBusy;
  return (
    <Button type="submit" isBusy={isWorking} isDisabled={!isWorking && !isReady}>
      {t('button_title_confirm')}
    </Button>
  );
}
