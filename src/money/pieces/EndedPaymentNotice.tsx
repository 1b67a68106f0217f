import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { Notice } from '../../design/feedback/Notice';
import { formatDate } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import type { EndedPayment } from '../model/payments';
import { paymentText } from './paymentText';

/** Stays in the form: whoever confirms again has to know what has become of the last payment. */
export function EndedPaymentNotice({ ended }: { readonly ended: EndedPayment }) {
  const navigation = useService(NavigationKey);
  const texts = useTexts();
  const { accountId } = ended.payment;
  return (
    <Notice
      isReply
      action={
        <Button variant="text" size="small" onPress={() => navigation.push(routes.historyActivities.location({ accountId }))}>
          {texts.t('history_activities_title')}
        </Button>
      }
    >
      {paymentText(texts, ended)}
      {ended.at && (
        <>
          <br />
          {formatDate(ended.at, 'timeAndDay')}
        </>
      )}
    </Notice>
  );
}
