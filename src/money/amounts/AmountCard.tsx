import { type ReactNode, useId } from 'react';
import { type Decimal, parseDecimal, round } from '../../core/decimal';
import { Card } from '../../design/cards/Card';
import styles from './AmountCard.module.css';
import { AmountInput } from './AmountInput';

/** An amount outside its limits, in words. */
export interface LimitBreach {
  readonly limit: Decimal;
  /** The whole sentence, and the limit as it stands in it. */
  readonly text: string;
  readonly shownLimit: string;
}

interface Preset {
  readonly amount: Decimal;
  readonly text: string;
}

interface Props {
  readonly label: string;
  /** With a point before its decimals and without groups. */
  readonly value: string;
  /** `isTyped`: more of it may follow. */
  readonly onChange: (value: string, isTyped: boolean) => void;
  /** The currency at the end of the figure. */
  readonly unit: ReactNode;
  /** Beside the label: the limits. */
  readonly note?: ReactNode;
  /** The greatest amount, beside the label: a tap fills it in. */
  readonly most?: Preset | undefined;
  readonly presets?: readonly Preset[] | undefined;
  readonly breach?: LimitBreach | undefined;
  /** What else is wrong with the amount. */
  readonly error?: string | undefined;
  readonly isDisabled?: boolean | undefined;
  /** Below it: what becomes of the amount. */
  readonly children?: ReactNode;
}

/** How much: the same for money in, out and across. */
export function AmountCard({ label, value, onChange, unit, note, most, presets = [], breach, error, isDisabled, children }: Props) {
  const id = useId();
  const typed = parseDecimal(value);
  const take = (amount: Decimal): void => onChange(round(amount, 2, 'down').toFixed(), false);
  const [before = '', after = ''] = breach?.text.replace(/<\/?b>/g, '').split(breach.shownLimit) ?? [];

  return (
    <Card>
      <div className={styles.line}>
        <label htmlFor={id}>{label}</label>
        {most ? (
          <button type="button" className={styles.most} disabled={isDisabled} onClick={() => take(most.amount)}>
            {most.text}
          </button>
        ) : (
          note && <span>{note}</span>
        )}
      </div>
      <div className={styles.figure}>
        <AmountInput
          id={id}
          value={value}
          onChange={(text) => onChange(text, true)}
          isWrong={breach !== undefined || error !== undefined}
          isDisabled={isDisabled}
        />
        {unit}
      </div>
      <div id={`${id}-note`} className={styles.error} aria-live="polite">
        {breach ? (
          <button type="button" onClick={() => take(breach.limit)}>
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
