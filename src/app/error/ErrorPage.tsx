import { useEffect, useMemo, useState } from 'react';
import { HttpsException } from '../../backend/http/failures';
import { DiagnosticLog } from '../../backend/storage/diagnosticLog';
import { type AppException, mapErrorToFailure, noInternet, UnknownFailure } from '../../core/failures';
import { logFileTime } from '../../core/log/logCsv';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { IconButton } from '../../design/controls/IconButton';
import { copyText } from '../../design/feedback/copyText';
import { toasts } from '../../design/feedback/toasts';
import { Icon } from '../../design/icons/Icon';
import { Illustration } from '../../design/icons/Illustration';
import { PageLayer } from '../../design/layers/PageLayer';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { saveFile } from '../../platform/saveFile';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import { AuthService } from '../../session/model/authService';
import styles from './ErrorPage.module.css';
import { ServerErrorDetails } from './ServerErrorDetails';

/** Passed by the page below. */
interface ErrorPageExtra {
  readonly error: unknown;
  /** Retries what has failed. */
  readonly onAction?: ((failure: AppException) => unknown) | undefined;
}

const isExtra = (extra: unknown): extra is ErrorPageExtra => typeof extra === 'object' && extra !== null && 'error' in extra;

/** Details of a failure for the user and for support. The page below keeps what the user has typed. */
export function ErrorPage({ extra }: { readonly extra?: unknown }) {
  const [isOpen, setOpen] = useState(true);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowError');
  const diagnosticLog = useService(DiagnosticLog);
  // The log of a locked app must not be readable: it may belong to another person.
  const mayRead = useValue(useService(AuthService).status) !== 'locked';
  const { t, message } = useTexts();
  const { error, onAction }: ErrorPageExtra = isExtra(extra) ? extra : { error: undefined };
  const failure = useMemo(() => (error === undefined ? new UnknownFailure(undefined) : mapErrorToFailure(error)), [error]);
  const serverError = failure instanceof HttpsException ? failure.serverError : undefined;

  useEffect(() => log.exception('Shown to the user', failure, 'ErrorQrv'), [log, failure]);

  const close = (): void => setOpen(false);
  const retry = (): void => {
    close();
    void onAction?.(failure);
  };

  const copy = (text: string): Promise<void> => copyText(text, t('support_buffer_copy'));

  const saveLog = async (): Promise<void> => {
    try {
      saveFile(`diagnosticLogs_${logFileTime(new Date())}.csv`, new Blob([await diagnosticLog.export()], { type: 'text/csv' }));
    } catch (reason) {
      log.exception('The log cannot be exported', reason, 'ErrorPage');
      toasts.fail(reason);
    }
  };

  return (
    <PageLayer isOpen={isOpen} onClose={close} onGone={() => navigation.pop()} label={t('error_page_title')}>
      <Screen
        title={t('error_page_title')}
        onBack={close}
        actions={
          <>
            {mayRead && <IconButton icon="download" label={t('label_save_log')} onPress={saveLog} />}
            <SupportChatButton screenName="error" supportInfo={`Id: ${failure.id}`} />
          </>
        }
        footer={
          <>
            {onAction && <Button onPress={retry}>{t('error_load_again')}</Button>}
            <Button variant={onAction ? 'outlined' : 'filled'} onPress={close}>
              {t('common_ok')}
            </Button>
          </>
        }
      >
        <div className={styles.page}>
          <Illustration icon={failure.l10n === noInternet ? 'offline' : 'alert'} tone="warn" />
          {serverError ? (
            <ServerErrorDetails error={serverError} text={message(failure.l10n)} onCopy={copy} />
          ) : (
            <p className={styles.message}>{message(failure.l10n)}</p>
          )}
          <button type="button" className={styles.id} onClick={() => copy(`Id: ${failure.id}\n${failure}`)}>
            {t('error_id_description', { id: failure.id })} <Icon name="copy" size={16} />
          </button>
        </div>
      </Screen>
    </PageLayer>
  );
}
