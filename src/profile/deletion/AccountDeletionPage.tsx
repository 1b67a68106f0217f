import { useState } from 'react';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { loggedTask } from '../../core/state/loggedTask';
import { useIsMounted } from '../../core/state/useIsMounted';
import { Card } from '../../design/cards/Card';
import { Button } from '../../design/controls/Button';
import { toasts } from '../../design/feedback/toasts';
import { Checkbox } from '../../design/fields/Checkbox';
import { Form } from '../../design/form/Form';
import { useForm } from '../../design/form/useForm';
import { ConfirmSheet } from '../../design/layers/ConfirmSheet';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import styles from './AccountDeletionPage.module.css';

/** Requests the deletion of the user's account, after two confirmations. */
export function AccountDeletionPage() {
  const users = useService(UserService);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowProfile');
  const { t } = useTexts();
  const isMounted = useIsMounted();
  const [isAsking, setAsking] = useState(false);
  const form = useForm({
    start: { isAgreed: false },
    send: () =>
      loggedTask({ log, tag: 'AccountDeletionBloc', event: 'RequestDeletionEvent' }, async () => {
        await users.requestDeletion();
        if (isMounted.current) navigation.replace(routes.profileDeleted.location(), { isRequested: true });
      }).finally(() => setAsking(false)),
  });

  const ask = (): void => {
    // Hides the error of an earlier attempt.
    toasts.hide();
    setAsking(true);
  };

  return (
    <SupportScreen
      title={t('account_deletion_page_title')}
      screenName="accountDeletion"
      footer={
        <Button variant="danger" isDisabled={!form.values.isAgreed} onPress={ask}>
          {t('delete_my_account_button')}
        </Button>
      }
    >
      <Form form={form} isSentByButton className={styles.page}>
        <h2 className={styles.title}>{t('account_deletion_page_notice_title')}</h2>
        <p className={styles.lead}>{t('account_deletion_read_before_proceeding')}</p>
        <p className={styles.notice}>{t('apptype_account_deletion_page_notice')}</p>
        <div className={styles.agreement}>
          <Card>
            <Checkbox label={t('apptype_account_deletion_agree_checkbox_tip')} {...form.field('isAgreed')} />
          </Card>
        </div>
      </Form>
      <ConfirmSheet
        isOpen={isAsking}
        isDanger
        isBusy={form.isBusy}
        title={t('account_deletion_confirmation_dialog_title')}
        // The request cannot be cancelled, so the sheet stays open until the broker has answered.
        onClose={() => setAsking(form.isBusy)}
        onConfirm={form.submit}
      >
        <p className={styles.question}>{t('apptype_account_deletion_confirmation_dialog_description')}</p>
      </ConfirmSheet>
    </SupportScreen>
  );
}
