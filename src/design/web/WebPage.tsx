import { type Ref, useImperativeHandle } from 'react';
import { AppException } from '../../core/failures';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { ErrorView } from '../feedback/ErrorView';
import { Icon } from '../icons/Icon';
import { useBackButton } from '../layers/useBackButton';
import { Screen } from '../page/Screen';
import { type FramePageProps, useFramePage } from './useFramePage';
import styles from './WebPage.module.css';

export interface WebPageHandle {
  readonly close: () => void;
}

class WebResourceException extends AppException {
  override readonly name = 'WebResourceException';
  constructor() {
    super({ message: { l10NKey: 'web_error_description', defaultValue: 'An error occurred while working or loading the web page.' } });
  }
}

/**
 * Payment services keep sign-ins and card checks in their own storage. Pages of the app's origin must not have it: it would be
 * the app's.
 */
const rightsOf = (url: string): string =>
  `allow-scripts allow-forms allow-popups${urlOf(url)?.origin === location.origin ? '' : ' allow-same-origin'}`;

/** An external page below the app's own bar. It can neither read nor control the app. */
export function WebPage({ ref, ...page }: FramePageProps & { readonly ref?: Ref<WebPageHandle> }) {
  const { url } = page;
  const { t } = useTexts();
  const { frame, phase, shown, attempt, onLoad, retry, end } = useFramePage(page);
  const isWeb = isWebAddress(url);
  const isLoading = phase === 'loading' || phase === 'slow';
  useImperativeHandle(ref, () => ({ close: () => void end(false) }));
  useBackButton(() => end(false));

  return (
    <Screen
      hasNoPadding
      name={shown?.host}
      bar={
        <p className={styles.address} dir="ltr" aria-hidden="true">
          {shown?.protocol === 'https:' && <Icon name="lock" size={16} />}
          <span>
            <bdi>{shown?.host}</bdi>
          </span>
        </p>
      }
      actions={
        <>
          {(phase === 'slow' || phase === 'silent') && <IconButton icon="refresh" label={t('registration_reload')} onPress={retry} />}
          <IconButton icon="close" label={t('label_close')} onPress={() => end(false)} />
        </>
      }
    >
      <div className={styles.progress} data-done={!(isLoading || phase === 'ended') || undefined} />
      {phase === 'failed' && <ErrorView failure={new WebResourceException()} onRetry={isWeb ? retry : undefined} />}
      {phase !== 'failed' && phase !== 'ended' && (
        <iframe
          key={attempt}
          ref={frame}
          className={styles.frame}
          src={url}
          title={new URL(url).host}
          sandbox={rightsOf(url)}
          referrerPolicy="strict-origin"
          onLoad={() => void onLoad()}
        />
      )}
    </Screen>
  );
}
