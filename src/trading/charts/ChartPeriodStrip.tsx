import { useSelectedInView } from '../../design/controls/useSelectedInView';
import { useTexts } from '../../l10n/useTexts';
import styles from './ChartPeriodStrip.module.css';
import type { ChartHolder } from './model/chartHolder';
import { type ChartPeriod, chartPeriodOptions, labelOf } from './model/chartSettings';

interface Props {
  readonly holder: ChartHolder;
  readonly period: ChartPeriod;
}

export function ChartPeriodStrip({ holder, period }: Props) {
  const { t } = useTexts();
  const strip = useSelectedInView<HTMLFieldSetElement>(period, chartPeriodOptions.length);
  return (
    <fieldset ref={strip} className={styles.strip} aria-label={t('chart_periods')} dir="ltr">
      {chartPeriodOptions.map((option) => (
        <button
          key={option}
          type="button"
          className={styles.option}
          aria-pressed={option === period}
          onClick={() => option !== period && holder.add({ type: 'ChangeChartPeriodEvent', period: option })}
        >
          <span>{labelOf(option)}</span>
        </button>
      ))}
    </fieldset>
  );
}
