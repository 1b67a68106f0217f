import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { ResultScreen } from '../../design/page/ResultScreen';
import { TaggedText } from '../../design/text/TaggedText';
import { useTexts } from '../../l10n/useTexts';

export function AccessCodeSuccessPage({ params }: PageProps<typeof routes.accessCodeSetupSuccess>) {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  return (
    <ResultScreen
      icon="check"
      tone="up"
      title={t('access_code_success_congratulations')}
      footer={<Button onPress={() => navigation.pop()}>{t('access_code_success_continue')}</Button>}
    >
      {params.behavior === 'change-pin-code' && (
        <p>
          <TaggedText text={t('access_code_success_change_code_formatted_message')} />
        </p>
      )}
    </ResultScreen>
  );
}
