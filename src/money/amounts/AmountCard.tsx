import { type ReactNode, useId } from 'react';
import { currencyDigits } from '../../core/currencyDigits';
import { type Decimal, parseDecimal, round } from '../../core/decimal';
import { Card } from '../../design/cards/Card';
import { useTexts } from '../../l10n/useTexts';
import styles from './AmountCard.module.css';
import { AmountInput } from './AmountInput';

/** An amount outside its limits. */
export interface LimitBreach {
  readonly limit: Decimal;
  /** The whole sentence, and the limit as it appears in it. */
  readonly text: string;
  readonly shownLimit: string;
}

interface Preset {
  readonly amount: Decimal;
  readonly text: string;
}

interface Props {
  readonly label: string;
  /** With a decimal point and without grouping. */
  readonly value: string;
  /** Its code, or the sign of cents. */
  readonly currency: string;
  /** `isTyped`: the user may still be typing. */
  readonly onChange: (value: string, isTyped: boolean) => void;
  /** Currency at the end of the amount. */
  readonly unit: ReactNode;
  /** Limits, next to the label. */
  readonly note?: ReactNode;
  /** The maximum, next to the label. A tap fills it in. */
  readonly max?: Preset | undefined;
  readonly presets?: readonly Preset[] | undefined;
  readonly breach?: LimitBreach | undefined;
  /** Any other error of the amount. */
  readonly error?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  /** Below the amount: what it comes to on the other side. */
  readonly children?: ReactNode;
}

/** Amount of a deposit, withdrawal or transfer. */
export function AmountCard({
  label,
  value,
  currency,
  onChange,
  unit,
  note,
  max,
  presets = [],
  breach,
  error,
  isDisabled,
  children,
}: Props) {
  const id = useId();
  const { t } = useTexts();
  const typed = parseDecimal(value);
  // Decimals that a currency lacks can be typed all the same: an error says that they are wrong.
  const digits = Math.max(2, currencyDigits(currency));
  const take = (amount: Decimal): void => onChange(round(amount, digits, 'down').toFixed(), false);
  const [before = '', after = ''] = breach?.text.replace(/<\/?b>/g, '').split(breach.shownLimit) ?? [];

  return (
    <Card>
      <div className={styles.line}>
        <label htmlFor={id}>{label}</label>
        {max ? (
          <button type="button" className={styles.max} disabled={isDisabled} onClick={() => take(max.amount)}>
            {max.text}
          </button>
        ) : (
          note && <span>{note}</span>
        )}
      </div>
      <div className={styles.figure}>
        <AmountInput
          id={id}
          value={value}
          digits={digits}
          onChange={(text) => onChange(text, true)}
          isWrong={breach !== undefined || error !== undefined}
          isDisabled={isDisabled}
        />
        {unit}
      </div>
      <div id={`${id}-note`} className={styles.error} aria-live="polite">
        {breach ? (
          <button
            type="button"
            aria-description={t('label_enter_amount', { amount: breach.shownLimit })}
            onClick={() => take(breach.limit)}
          >
            {before}
            <u>{breach.shownLimit}</u>
            {after}
          </button>
        ) : (
          error && <p>{error}</p>
        )}
      </div>
      {presets.length > 0 && (
        <div className={styles.presets}>
          {presets.map(({ amount, text }) => (
            <button
              key={text}
              type="button"
              className={styles.preset}
              aria-pressed={typed?.eq(amount) ?? false}
              disabled={isDisabled}
              onClick={() => take(amount)}
            >
              {text}
            </button>
          ))}
        </div>
      )}
      {children}
    </Card>
  );
}
