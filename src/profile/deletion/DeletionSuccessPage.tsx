import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { busy } from '../../design/page/busy';
import { ResultScreen } from '../../design/page/ResultScreen';
import { useTexts } from '../../l10n/useTexts';
import { AuthService } from '../../session/model/authService';

/** The broker has the request. The client may stay until it is carried out. */
export function DeletionSuccessPage() {
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const { t } = useTexts();

  const logOut = async (): Promise<void> => {
    await busy.during(() => session.signOut(), 'app');
    // This page is open to everybody, so that nothing else leads away from it.
    navigation.reset(routes.start.location());
  };

  return (
    <ResultScreen
      icon="check"
      tone="up"
      title={t('account_deletion_success_title')}
      footer={
        <>
          <Button onPress={logOut}>{t('account_deletion_success_logout')}</Button>
          <Button variant="text" size="large" onPress={() => navigation.pop()}>
            {t('button_title_continue')}
          </Button>
        </>
      }
    >
      <p>{t('account_deletion_success_description')}</p>
    </ResultScreen>
  );
}
