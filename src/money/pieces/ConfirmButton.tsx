import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { useTexts } from '../../l10n/useTexts';
import type { MoneySender } from '../model/moneySender';

interface Props {
  readonly isReady: boolean;
  readonly isBusy: boolean;
  readonly sender: Pick<MoneySender, 'underWay'>;
}

/** Submits a money form. Disabled while a payment of another form is in progress. */
export function ConfirmButton({ isReady, isBusy, sender }: Props) {
  const { t } = useTexts();
  const isHeldBack = useValue(sender.underWay) !== undefined;
  return (
    <Button type="submit" isBusy={isBusy} isDisabled={!isBusy && (isHeldBack || !isReady)}>
      {t('button_title_confirm')}
    </Button>
  );
}
