import type { L10NMessage } from '../../core/failures';
import { Card } from '../../design/cards/Card';
import { Icon, type IconName } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import type { MoneyNotice, PlainKey, UserVerificationFlow } from '../model/moneyRules';
import styles from './MoneyNoticeCard.module.css';
import { StepButton } from './StepButton';

interface Props {
  readonly notice: MoneyNotice<PlainKey | L10NMessage>;
  /** Opens the missing step. Resolves when the user is back. */
  readonly onStep: (flow: UserVerificationFlow) => Promise<unknown>;
}

function iconOf({ tone, step }: Pick<MoneyNotice, 'tone' | 'step'>): IconName {
  if (tone === 'pending') return 'clock';
  if (tone === 'rejected') return 'alert';
  return step?.flow === 'payment' ? 'card' : 'shield';
}

/** Explains why money cannot be moved, with a button for the missing step. */
export function MoneyNoticeCard({ notice, onStep }: Props) {
  const { t, message } = useTexts();
  const { title, text, tone, step } = notice;

  return (
    <Card>
      <div className={styles.notice} data-tone={tone}>
        <span className={styles.icon}>
          <Icon name={iconOf(notice)} />
        </span>
        {title && <h2 className={styles.title}>{t(title)}</h2>}
        <p className={styles.text}>{typeof text === 'string' ? t(text) : message(text)}</p>
        {step && (
          <div className={styles.step}>
            <StepButton step={step} onStep={onStep} />
          </div>
        )}
      </div>
    </Card>
  );
}
