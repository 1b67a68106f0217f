import { useState } from 'react';
import { formatDate } from '../../l10n/dates';
import { useTexts } from '../../l10n/useTexts';
import { Button } from '../controls/Button';
import { IconButton } from '../controls/IconButton';
import { Sheet } from '../layers/Sheet';
import { moveFocus } from '../moveFocus';
import { useSwipe } from '../paging/useSwipe';
import styles from './MonthPicker.module.css';

interface Props {
  readonly isOpen: boolean;
  /** Any time within the selected month. */
  readonly month: Date;
  /** Gets the start of the month. */
  readonly onPick: (month: Date) => void;
  readonly onClose: () => void;
}

const months = Array.from({ length: 12 }, (_, index) => index);

/** Picks a month up to the current one. */
export function MonthPicker({ isOpen, month, onPick, onClose }: Props) {
  const { t } = useTexts();
  const [chosen, setChosen] = useState<Date>();
  const now = new Date();
  const latest = new Date(now.getFullYear(), now.getMonth());
  const marked = chosen ?? month;
  const year = marked.getFullYear();

  const choose = (date: Date): void => setChosen(date > latest ? latest : date);
  const turn = (step: 1 | -1): void => {
    if (year + step <= latest.getFullYear()) choose(new Date(year + step, marked.getMonth()));
  };
  const close = (): void => {
    setChosen(undefined);
    onClose();
  };
  const confirm = (): void => {
    onPick(new Date(year, marked.getMonth()));
    close();
  };
  const yearName = (shown: number): string => `${t('date_picker_year_label')} ${shown}`;

  return (
    <Sheet
      isOpen={isOpen}
      onClose={close}
      title={t('date_picker_title')}
      footer={<Button onPress={confirm}>{t('date_picker_confirm_button')}</Button>}
    >
      <div className={styles.year}>
        <IconButton icon="back" label={yearName(year - 1)} onPress={() => turn(-1)} />
        <strong aria-live="polite">{year}</strong>
        <IconButton icon="forward" label={yearName(year + 1)} isDisabled={year >= latest.getFullYear()} onPress={() => turn(1)} />
      </div>
      <div
        className={styles.months}
        role="radiogroup"
        aria-label={t('date_picker_month_label')}
        onKeyDown={(event) => moveFocus(event, 'button:enabled')}
        {...useSwipe(turn)}
      >
        {months.map((index) => {
          const date = new Date(year, index);
          const isMarked = index === marked.getMonth();
          return (
            // biome-ignore lint/a11y/useSemanticElements: a native radio cannot look like this in every browser
            <button
              key={index}
              type="button"
              role="radio"
              aria-checked={isMarked}
              tabIndex={isMarked ? 0 : -1}
              disabled={date > latest}
              className={styles.month}
              onClick={() => choose(date)}
            >
              {formatDate(date, 'month')}
            </button>
          );
        })}
      </div>
    </Sheet>
  );
}
