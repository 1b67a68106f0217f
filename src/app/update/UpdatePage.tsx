import { appVersion } from '../../core/application';
import { Loggers } from '../../core/log/loggers';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { ResultScreen } from '../../design/page/ResultScreen';
import { useTexts } from '../../l10n/useTexts';
import { isInAppLocation } from '../navigation/pendingLink';
import { RequiredUpdate } from './requiredUpdate';

const tag = 'OpenLinkUpdateEvent';

/** Offers an update. If the broker requires it, the page cannot be left. */
export function UpdatePage({ params: { from } }: PageProps<typeof routes.update>) {
  const update = useValue(useService(RequiredUpdate).update);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowUpdate');
  const { t } = useTexts();

  const openStore = (): void => {
    if (!update) log.warning('There is no update link to open.', tag);
    else if (!isWebAddress(update.url)) log.warning(`Host platform can not open update link: ${update.url}`, tag);
    else {
      log.debug(`Open update link: ${update.url}`, tag);
      window.open(update.url, '_blank', 'noopener');
    }
  };

  return (
    <ResultScreen
      icon="download"
      title={t('update_page_title')}
      footer={
        <>
          <Button onPress={openStore} isDisabled={!update}>
            {t('update_page_go_to_store_button')}
          </Button>
          {from && isInAppLocation(from) && !update?.force && (
            <Button variant="text" size="large" onPress={() => navigation.reset(from)}>
              {t('update_page_later_button')}
            </Button>
          )}
        </>
      }
    >
      <p>
        {update && <b>{t('update_page_new_version', { value: update.version })}</b>}
        <br />
        {t('update_page_your_version', { value: appVersion })}
      </p>
      <p>{t('update_page_default_update_text')}</p>
      <p>{t('update_page_go_to_store')}</p>
    </ResultScreen>
  );
}
