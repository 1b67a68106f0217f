import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/useHolder';
import { Button } from '../../design/controls/Button';
import { Card } from '../../design/controls/Card';
import { ConfirmSheet } from '../../design/feedback/ConfirmSheet';
import { StateView } from '../../design/feedback/StateView';
import { toasts } from '../../design/feedback/toasts';
import { Checkbox } from '../../design/fields/Checkbox';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import styles from './AccountDeletionPage.module.css';
import { AccountDeletionHolder } from './accountDeletionHolder';

/** Asks twice before the broker is told to end the client's account for good. */
export function AccountDeletionPage() {
  const users = useService(UserService);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowProfile');
  const { t } = useTexts();
  const holder = useHolder(() => new AccountDeletionHolder({ users, navigation, log }));
  const state = useHolderState(holder);
  const { add } = holder;

  const ask = (): void => {
    // The failure of an earlier try must not stand over the success of this one.
    toasts.hide();
    void add({ type: 'AskForConfirmationEvent' });
  };

  return (
    <SupportScreen
      title={t('account_deletion_page_title')}
      screenName="accountDeletion"
      footer={
        <Button variant="danger" isDisabled={!state.data?.isAgreed} onPress={ask}>
          {t('delete_my_account_button')}
        </Button>
      }
    >
      <StateView state={state}>
        {({ isAgreed, isAsking, isBusy }) => (
          <div className={styles.page}>
            <h2 className={styles.title}>{t('account_deletion_page_notice_title')}</h2>
            <p className={styles.lead}>{t('account_deletion_read_before_proceeding')}</p>
            <p className={styles.notice}>{t('apptype_account_deletion_page_notice')}</p>
            <div className={styles.agreement}>
              <Card>
                <Checkbox value={isAgreed} onChange={() => add({ type: 'ToggleAgreementEvent' })}>
                  {t('apptype_account_deletion_agree_checkbox_tip')}
                </Checkbox>
              </Card>
            </div>
            <ConfirmSheet
              isOpen={isAsking}
              isDanger
              isBusy={isBusy}
              title={t('account_deletion_confirmation_dialog_title')}
              onClose={() => add({ type: 'CancelDeletionEvent' })}
              onConfirm={() => add({ type: 'ConfirmDeletionEvent' })}
            >
              <p className={styles.question}>{t('apptype_account_deletion_confirmation_dialog_description')}</p>
            </ConfirmSheet>
          </div>
        )}
      </StateView>
    </SupportScreen>
  );
}
