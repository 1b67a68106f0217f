import type { ServerError } from '../../backend/http/serverError';
import { useTexts } from '../../l10n/useTexts';
import styles from './ErrorPage.module.css';

interface Props {
  readonly error: ServerError;
  /** Used if the broker sent no translated message. */
  readonly text: string;
  readonly onCopy: (text: string) => unknown;
}

/** The broker's messages about a refused call, and the id that finds it in the broker's logs. */
export function ServerErrorDetails({ error, text, onCopy }: Props) {
  const { message } = useTexts();
  const { status, errors, traceId, version } = error;
  const general = message(error.message);
  const fields = [...errors.values()].map((item) => `${message(item.message)} ${item.code ?? ''}`.trim());
  // The message of a field often repeats that of the call.
  const lines = new Set(fields.some((line) => line.startsWith(general)) ? fields : [general, ...fields]);
  lines.delete('');
  const body = { status, message: error.message, errors: Object.fromEntries(errors), traceId, version };
  return (
    <div className={styles.details}>
      {[...(error.message.l10NKey && lines.size > 0 ? [] : [text]), ...lines].map((each) => (
        <p key={each} className={styles.message}>
          {each}
        </p>
      ))}
      {traceId && (
        <button type="button" className={styles.id} onClick={() => onCopy(JSON.stringify(body))}>
          traceId: {traceId}
        </button>
      )}
    </div>
  );
}
