import type { ServerError } from '../../backend/http/serverError';
import { useTexts } from '../../l10n/useTexts';
import styles from './ErrorPage.module.css';

interface Props {
  readonly error: ServerError;
  readonly onCopy: (text: string) => unknown;
}

/** What the broker says about a refused call, field by field, and where it is found in the broker's logs. */
export function ServerErrorDetails({ error, onCopy }: Props) {
  const { message } = useTexts();
  const { status, errors, traceId, version } = error;
  const text = message({ ...error.message, args: [traceId ?? ''] });
  const body = { status, message: error.message, errors: Object.fromEntries(errors), traceId, version };
  return (
    <div className={styles.details}>
      {text && <p className={styles.message}>{text}</p>}
      {[...errors].map(([field, item]) => (
        <p key={field}>
          {message(item.message)} {item.code}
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
