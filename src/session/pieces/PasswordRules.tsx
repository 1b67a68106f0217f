import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './PasswordRules.module.css';
import { passwordRules } from './passwordRules';

interface Props {
  readonly password: string;
  /** Somebody tried to go on: what is missing is now wrong. */
  readonly isChecked?: boolean | undefined;
}

/** What a new password still needs, while it is typed: what is met steps back, so that the eye finds the rest. */
export function PasswordRules({ password, isChecked }: Props) {
  const { t } = useTexts();
  return (
    <ul className={styles.rules}>
      {passwordRules.map(({ label, signs, isMet }) => {
        const isBegun = password !== '' || isChecked;
        const state = isBegun && isMet(password) ? 'met' : isChecked ? 'broken' : 'open';
        return (
          <li key={label} className={styles.rule} data-state={state}>
            {state === 'met' ? <Icon name="check" size={16} /> : <span className={styles.ring} />}
            <span>{t(label)}</span>
            {signs?.map((sign) => (
              <kbd key={sign}>{sign.trim() || t('registration_password_hint_space')}</kbd>
            ))}
          </li>
        );
      })}
    </ul>
  );
}
