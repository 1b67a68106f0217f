import { NavigationKey } from '../../core/navigation';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { useBackButton } from '../../design/feedback/useBackButton';
import { Illustration } from '../../design/icons/Illustration';
import { PageTitle } from '../../design/page/PageTitle';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import styles from './UploadSuccessPage.module.css';

/** The broker has all documents. */
export function UploadSuccessPage() {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  // Only the button leads on.
  useBackButton(() => undefined);
  return (
    <Screen footer={<Button onPress={() => navigation.pop()}>{t('button_title_submit')}</Button>}>
      <div className={styles.page}>
        <Illustration icon="clock" tone="warn" />
        <PageTitle className={styles.title}>{t('verification_docs_upload_success_title')}</PageTitle>
        <p className={styles.text}>{t('verification_docs_upload_success_subtitle')}</p>
      </div>
    </Screen>
  );
}
