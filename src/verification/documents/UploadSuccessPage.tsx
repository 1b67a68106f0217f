import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { Button } from '../../design/controls/Button';
import { useBackButton } from '../../design/layers/useBackButton';
import { ResultScreen } from '../../design/page/ResultScreen';
import { useTexts } from '../../l10n/useTexts';

/** Shown after the last document was uploaded. */
export function UploadSuccessPage() {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  // The back button is disabled: only the page's button continues.
  useBackButton(() => undefined);
  return (
    <ResultScreen
      icon="clock"
      tone="warn"
      title={t('verification_docs_upload_success_title')}
      footer={<Button onPress={() => navigation.pop()}>{t('button_title_submit')}</Button>}
    >
      <p>{t('verification_docs_upload_success_subtitle')}</p>
    </ResultScreen>
  );
}
