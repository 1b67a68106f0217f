import { NavigationKey } from '../../core/navigation';
import type { PageProps } from '../../core/route';
import type { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { TaggedText } from '../../design/controls/TaggedText';
import { Illustration } from '../../design/icons/Illustration';
import { PageTitle } from '../../design/page/PageTitle';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import styles from './AccessCodeSuccessPage.module.css';

export function AccessCodeSuccessPage({ params }: PageProps<typeof routes.accessCodeSetupSuccess>) {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  return (
    <Screen footer={<Button onPress={() => navigation.pop()}>{t('access_code_success_continue')}</Button>}>
      <div className={styles.page}>
        <Illustration icon="check" tone="up" />
        <PageTitle className={styles.title}>{t('access_code_success_congratulations')}</PageTitle>
        {params.behavior === 'change-pin-code' && (
          <p className={styles.message}>
            <TaggedText text={t('access_code_success_change_code_formatted_message')} />
          </p>
        )}
      </div>
    </Screen>
  );
}
