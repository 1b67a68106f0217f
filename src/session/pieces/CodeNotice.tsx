import { TaggedText } from '../../design/controls/TaggedText';
import { useTexts } from '../../l10n/useTexts';
import styles from './CodeNotice.module.css';

/** Where a code went. The contacts stand out, so that a mistyped one is seen. */
export function CodeNotice({ targets: [first = '', second] }: { readonly targets: readonly string[] }) {
  const { t } = useTexts();
  // A number is compared group by group: it stays on one line.
  const bold = (contact: string): string => `<b>${contact.replaceAll(' ', '\u00A0')}</b>`;
  return (
    <p className={styles.notice}>
      <TaggedText
        text={
          second === undefined
            ? t('verification_code_was_sent_to', { target: bold(first) })
            : t('verification_code_was_sent_email_phone', { email: bold(first), phone: bold(second) })
        }
      />
    </p>
  );
}
