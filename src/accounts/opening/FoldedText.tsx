import { useCallback, useState } from 'react';
import { Icon } from '../../design/icons/Icon';
import { Sheet } from '../../design/layers/Sheet';
import { useTexts } from '../../l10n/useTexts';
import styles from './FoldedText.module.css';

interface Props {
  readonly title: string;
  readonly text: string;
}

/** A text that is cut to its space. If it does not fit, a press opens it in a sheet. */
export function FoldedText({ title, text }: Props) {
  const { t } = useTexts();
  const [isCut, setCut] = useState(false);
  const [isOpen, setOpen] = useState(false);
  const measure = useCallback((element: HTMLElement | null) => {
    if (!element) return undefined;
    const observer = new ResizeObserver(() => setCut(element.scrollHeight > element.clientHeight + 1));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return (
    <div className={styles.place}>
      <p key={text} ref={measure} className={styles.text}>
        {text}
      </p>
      {isCut && (
        <button type="button" className={styles.more} onClick={() => setOpen(true)}>
          {t('show_more')}
          <Icon name="forward" size={16} />
        </button>
      )}
      <Sheet isOpen={isOpen} onClose={() => setOpen(false)} title={title}>
        <p className={styles.whole}>{text}</p>
      </Sheet>
    </div>
  );
}
