import { keysOf } from '../../core/keysOf';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './ChartTypeStrip.module.css';
import type { ChartHolder } from './model/chartHolder';
import { type ChartSettings, viewChartTypeOf, viewChartTypes } from './model/chartSettings';

interface Props {
  readonly holder: ChartHolder;
  readonly settings: ChartSettings;
  readonly onClose?: (() => void) | undefined;
}

export function ChartTypeStrip({ holder, settings, onClose }: Props) {
  const { t } = useTexts();
  const chosen = viewChartTypeOf(settings);
  return (
    <fieldset className={styles.strip} aria-label={t('trading_chart_type')}>
      {keysOf(viewChartTypes).map((chartType) => (
        <button
          key={chartType}
          type="button"
          className={styles.type}
          aria-label={t(viewChartTypes[chartType].label)}
          aria-pressed={chartType === chosen}
          onClick={() => {
            void holder.add({ type: 'ChangeChartTypeEvent', chartType });
            onClose?.();
          }}
        >
          <Icon name={viewChartTypes[chartType].icon} />
        </button>
      ))}
    </fieldset>
  );
}
