import { useEffect, useState } from 'react';
import { TaggedText } from '../../design/text/TaggedText';
import { readablePhone } from '../../l10n/phoneFormat';
import { useTexts } from '../../l10n/useTexts';
import styles from './CodeNotice.module.css';

/** Where a code went. The contacts stand out, so that a mistyped one is seen. */
export function CodeNotice({ targets }: { readonly targets: readonly string[] }) {
  const { t } = useTexts();
  const phone = targets.find((target) => target.startsWith('+'));
  const [readable, setReadable] = useState(phone);
  useEffect(() => {
    if (phone) readablePhone(phone).then(setReadable, () => setReadable(phone));
  }, [phone]);

  // A number is compared group by group: it stays on one line.
  const bold = (contact: string): string => `<b>${contact.replaceAll(' ', '\u00A0')}</b>`;
  const [first = '', second] = targets.map((target) => bold((target === phone && readable) || target));
  return (
    <p className={styles.notice}>
      <TaggedText
        text={
          second === undefined
            ? t('verification_code_was_sent_to', { target: first })
            : t('verification_code_was_sent_email_phone', { email: first, phone: second })
        }
      />
    </p>
  );
}
