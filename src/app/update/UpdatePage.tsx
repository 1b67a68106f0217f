import { useEffect, useEffectEvent, useState } from 'react';
import { appVersion, isStoreBuild } from '../../core/application';
import { deployedVersion } from '../../core/async/deployedVersion';
import { CodeFailure } from '../../core/async/fetchCode';
import { Loggers } from '../../core/log/loggers';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { toasts } from '../../design/feedback/toasts';
import { ResultScreen } from '../../design/page/ResultScreen';
import { useTexts } from '../../l10n/useTexts';
import { isInAppLocation, PendingLink } from '../navigation/pendingLink';
import { RequiredUpdate } from './requiredUpdate';

const tag = 'OpenLinkUpdateEvent';

/** Offers an update. If the broker requires it, the page cannot be left, and the update starts at once. */
export function UpdatePage({ params }: PageProps<typeof routes.update>) {
  const required = useService(RequiredUpdate);
  const update = useValue(required.update);
  const navigation = useService(NavigationKey);
  const pendingLink = useService(PendingLink);
  const log = useService(Loggers).get('flowUpdate');
  const { t } = useTexts();
  const [step, setStep] = useState<'offered' | 'loading' | 'missing'>('offered');
  const from = params.from !== undefined && isInAppLocation(params.from) ? params.from : undefined;

  const openStore = (): void => {
    if (!update) log.warning('There is no update link to open.', tag);
    else if (!isWebAddress(update.url)) log.warning(`Host platform can not open update link: ${update.url}`, tag);
    else {
      log.debug(`Open update link: ${update.url}`, tag);
      window.open(update.url, '_blank', 'noopener');
    }
  };

  const reload = async (isAsked: boolean): Promise<void> => {
    setStep('loading');
    // The new version continues where the update has interrupted the user.
    const next = pendingLink.location ?? from;
    if (next !== undefined) navigation.rename(next);
    try {
      if (await deployedVersion.open(isAsked)) return;
      // The broker may have withdrawn the update.
      await required.ask();
      if (required.update.value) setStep('missing');
      else navigation.reset(next ?? routes.preload.location());
    } catch (error) {
      setStep('offered');
      toasts.fail(new CodeFailure(error));
    }
  };

  const isForced = update?.force === true;
  const begin = useEffectEvent(reload);
  useEffect(() => {
    if (isForced && !isStoreBuild) void begin(false);
  }, [isForced]);

  return (
    <ResultScreen
      icon="download"
      title={t('update_page_title')}
      footer={
        <>
          <Button onPress={isStoreBuild ? openStore : () => reload(true)} isDisabled={!update} isBusy={step === 'loading'}>
            {t(isStoreBuild ? 'update_page_go_to_store_button' : 'update_page')}
          </Button>
          {from !== undefined && !isForced && (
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
      {isStoreBuild && <p>{t('update_page_go_to_store')}</p>}
      {step === 'missing' && <p role="status">{t('update_page_not_ready')}</p>}
    </ResultScreen>
  );
}
