import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { useTexts } from '../../l10n/useTexts';
import { Payments } from '../model/payments';

interface Props {
  readonly isReady: boolean;
  readonly isBusy: boolean;
}

/** Submits a money form. Disabled while a payment of another form is in progress. */
export function ConfirmButton({ isReady, isBusy }: Props) {
  const { t } = useTexts();
  const isHeldBack = useValue(useService(Payments).underWay) !== undefined;
  return (
    <Button type="submit" isBusy={isBusy} isDisabled={!isBusy && (isHeldBack || !isReady)}>
      {t('button_title_confirm')}
    </Button>
  );
}
