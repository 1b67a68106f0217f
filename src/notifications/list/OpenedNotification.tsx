import { useRef } from 'react';
import { IconButton } from '../../design/controls/IconButton';
import { Sheet } from '../../design/layers/Sheet';
import { formatDate } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import type { Notification } from '../model/notification';
import styles from './OpenedNotification.module.css';

interface Props {
  readonly item: Notification | undefined;
  readonly onClose: () => void;
}

/** The full text of a notification. Whoever opens it sees its amounts, too: it may say how much money an account needs. */
export function OpenedNotification({ item, onClose }: Props) {
  const { t } = useTexts();
  // Keeps its content during the closing animation.
  const last = useRef(item);
  if (item) last.current = item;
  const shown = item ?? last.current;
  return (
    <Sheet isOpen={item !== undefined} onClose={onClose} label={shown?.source}>
      {shown && (
        <article className={styles.message}>
          <header>
            <div>
              <time dateTime={shown.date.toISOString()}>{formatDate(shown.date, 'date')}</time>
              <h2 dir="auto">{shown.source}</h2>
            </div>
            <IconButton icon="close" tone="tinted" size={18} label={t('label_close')} onPress={onClose} />
          </header>
          <p dir="auto">{shown.content}</p>
        </article>
      )}
    </Sheet>
  );
}
