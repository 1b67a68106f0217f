import { type Ref, useImperativeHandle } from 'react';
import { AppException } from '../../core/failures';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { ErrorView } from '../feedback/ErrorView';
import { useBackButton } from '../layers/useBackButton';
import { Screen } from '../page/Screen';
import { AddressBar } from './AddressBar';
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
 * External services keep sign-ins and card checks in their own storage. They may also ask and download and, like the pages to which they
 * lead, copy and open the phone's wallet. Pages of the app's origin get none of it: their storage would be the app's.
 */
const rightsOf = ({ url, usesCamera }: FramePageProps) =>
  urlOf(url)?.origin === location.origin
    ? { sandbox: 'allow-scripts allow-forms allow-popups' }
    : {
        sandbox: 'allow-scripts allow-forms allow-popups allow-same-origin allow-modals allow-downloads',
        allow: `clipboard-write *; payment *${usesCamera ? '; camera' : ''}`,
      };

/**
 * An external page below the app's own bar. It can neither read nor control the app, unless it leads from another origin to a page on the
 * app's own that does not protect itself (docs/hosting.md).
 */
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
      bar={<AddressBar address={shown} />}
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
          {...rightsOf(page)}
          referrerPolicy="strict-origin"
          onLoad={() => void onLoad()}
        />
      )}
    </Screen>
  );
}
