import { useState } from 'react';
import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './ReferralCode.module.css';

/** Folded away, because few users have a code. */
export function ReferralCode({ field }: { readonly field: FieldBinding<string> }) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(field.value !== '');
  // Opens if the code has an error.
  if (field.error && !isOpen) setOpen(true);
  return (
    <div className={styles.part} data-open={isOpen || undefined}>
      <button type="button" className={styles.toggle} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {t('registration_referral_button_new')}
        <Icon name="chevronDown" size={20} />
      </button>
      <div className={styles.field} inert={!isOpen}>
        <div>
          <TextField label={t('registration_referral_label')} enterKeyHint="done" autoComplete="off" isClearable isOptional {...field} />
        </div>
      </div>
    </div>
  );
}
