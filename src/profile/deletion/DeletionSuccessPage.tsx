import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { busy } from '../../design/page/busy';
import { ResultScreen } from '../../design/page/ResultScreen';
import { useTexts } from '../../l10n/useTexts';
import { AuthService } from '../../session/model/authService';

/** The broker has received the request. The user may stay signed in until it is executed. */
export function DeletionSuccessPage() {
  const session = useService(AuthService);
  const navigation = useService(NavigationKey);
  const { t } = useTexts();

  const logOut = async (): Promise<void> => {
    await busy.during(() => session.signOut(), 'app');
    // Needed because this page has no guard that would leave it after the sign-out.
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
