import { useEffect, useState } from 'react';
import { TaggedText } from '../../design/text/TaggedText';
import { readablePhone } from '../../l10n/phoneFormat';
import { useTexts } from '../../l10n/useTexts';
import styles from './CodeNotice.module.css';

/** Where the code was sent. The contacts are highlighted, so that typing errors are noticed. */
export function CodeNotice({ targets }: { readonly targets: readonly string[] }) {
  const { t } = useTexts();
  const phone = targets.find((target) => target.startsWith('+'));
  const [readable, setReadable] = useState(phone);
  useEffect(() => {
    if (phone) readablePhone(phone).then(setReadable, () => setReadable(phone));
  }, [phone]);

  // No line break within a phone number.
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
