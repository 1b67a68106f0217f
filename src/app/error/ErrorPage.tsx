import { useEffect, useMemo } from 'react';
import { HttpsException } from '../../backend/http/failures';
import { DiagnosticLog } from '../../backend/storage/diagnosticLog';
import { type AppException, mapErrorToFailure, UnknownFailure } from '../../core/failures';
import { logFileTime } from '../../core/log/logCsv';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { Button } from '../../design/controls/Button';
import { IconButton } from '../../design/controls/IconButton';
import { copyText } from '../../design/feedback/copyText';
import { toasts } from '../../design/feedback/toasts';
import { Icon } from '../../design/icons/Icon';
import { Illustration } from '../../design/icons/Illustration';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';
import { saveFile } from '../../platform/saveFile';
import { AuthService } from '../../session/model/authService';
import styles from './ErrorPage.module.css';
import { ServerErrorDetails } from './ServerErrorDetails';

/** What the page that opens this one hands over. */
interface ErrorPageExtra {
  readonly error: unknown;
  /** Another try; the page that failed decides what becomes of this one. */
  readonly onAction?: (failure: AppException) => unknown;
}

const isExtra = (extra: unknown): extra is ErrorPageExtra => typeof extra === 'object' && extra !== null && 'error' in extra;

/** Everything about a failure that helps its finder: the user, or the support that the user writes to. */
export function ErrorPage({ extra }: PageProps<typeof routes.error>) {
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowError');
  const diagnosticLog = useService(DiagnosticLog);
  // On a locked phone the log is that of a client who may not be the one who asks.
  const mayRead = useValue(useService(AuthService).status) !== 'locked';
  const { t, message } = useTexts();
  // After a reload nobody knows any more what it was.
  const { error, onAction }: ErrorPageExtra = isExtra(extra) ? extra : { error: undefined };
  const failure = useMemo(() => (error === undefined ? new UnknownFailure(undefined) : mapErrorToFailure(error)), [error]);
  const serverError = failure instanceof HttpsException ? failure.serverError : undefined;

  useEffect(() => log.exception('Shown to the user', failure, 'ErrorQrv'), [log, failure]);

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
    <Screen
      title={t('error_page_title')}
      onBack={() => navigation.pop()}
      actions={mayRead && <IconButton icon="download" label={t('label_save_log')} onPress={saveLog} />}
      footer={
        <div className={styles.actions}>
          {onAction && <Button onPress={() => onAction(failure)}>{t('error_load_again')}</Button>}
          <Button variant={onAction ? 'outlined' : 'filled'} onPress={() => navigation.pop()}>
            {t('common_ok')}
          </Button>
        </div>
      }
    >
      <div className={styles.page}>
        <Illustration icon={failure instanceof HttpsException && failure.status === undefined ? 'offline' : 'alert'} tone="warn" />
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
  );
}
