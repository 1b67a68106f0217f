import { Icon } from '../../design/icons/Icon';
import { SpokenText } from '../../design/text/SpokenText';
import { useTexts } from '../../l10n/useTexts';
import styles from './PasswordRuleList.module.css';
import { passwordRules } from './passwordRules';

interface Props {
  readonly id: string;
  readonly password: string;
  /** After a failed submit, unmet rules are shown as errors. */
  readonly isChecked?: boolean | undefined;
}

/** Rules for a new password. Those that are met fade, so that the others stand out. */
export function PasswordRuleList({ id, password, isChecked }: Props) {
  const { t } = useTexts();
  return (
    <ul id={id} className={styles.rules}>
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
            {isBegun && <SpokenText>: {t(state === 'met' ? 'label_met' : 'label_not_met')}</SpokenText>}
          </li>
        );
      })}
    </ul>
  );
}
