import { NavigationKey } from '../../core/navigation';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { Illustration } from '../../design/icons/Illustration';
import { busy } from '../../design/page/busy';
import { PageTitle } from '../../design/page/PageTitle';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { AuthService } from '../../session/model/authService';
import styles from './DeletionSuccessPage.module.css';

/** The broker has the request. The client may stay until it is carried out. */
export function DeletionSuccessPage() {
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const { t } = useTexts();

  const logOut = async (): Promise<void> => {
    await busy.during(() => session.signOut(), 'app');
    // This page is open to everybody, so that nothing else leads away from it.
    navigation.go(routes.start.location());
  };

  return (
    <Screen
      footer={
        <>
          <Button onPress={logOut}>{t('account_deletion_success_logout')}</Button>
          <Button variant="text" size="large" onPress={() => navigation.pop()}>
            {t('button_title_continue')}
          </Button>
        </>
      }
    >
      <div className={styles.page}>
        <Illustration icon="check" tone="up" />
        <PageTitle className={styles.title}>{t('account_deletion_success_title')}</PageTitle>
        <p className={styles.text}>{t('account_deletion_success_description')}</p>
      </div>
    </Screen>
  );
}
