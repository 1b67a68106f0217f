import { useTexts } from '../../l10n/useTexts';
import { ChartIndicatorsPanel } from './ChartIndicatorsPanel';
import styles from './ChartMenuPanel.module.css';
import { ChartPeriodStrip } from './ChartPeriodStrip';
import { ChartTypeStrip } from './ChartTypeStrip';
import type { ChartHolder, SymbolCandleChartMenuItem } from './model/chartHolder';
import type { ChartSettings } from './model/chartSettings';

interface Props {
  readonly holder: ChartHolder;
  readonly menu: Exclude<SymbolCandleChartMenuItem, 'none'>;
  readonly settings: ChartSettings;
}

/** Covers the chart next to the toolbar. A press outside closes it. */
export function ChartMenuPanel({ holder, menu, settings }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.menu}>
      <button type="button" className={styles.barrier} aria-label={t('label_close')} onClick={() => holder.add({ type: 'CloseMenu' })} />
      <div className={styles.panel} key={menu}>
        {menu === 'chartTypes' && <ChartTypeStrip holder={holder} settings={settings} />}
        {menu === 'periods' && <ChartPeriodStrip holder={holder} period={settings.period} />}
        {menu === 'indicators' && <ChartIndicatorsPanel holder={holder} settings={settings} />}
      </div>
    </div>
  );
}
