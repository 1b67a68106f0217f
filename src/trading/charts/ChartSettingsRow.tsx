import { useState } from 'react';
import { IconButton } from '../../design/controls/IconButton';
import { Sheet } from '../../design/layers/Sheet';
import { useTexts } from '../../l10n/useTexts';
import { ChartIndicatorsPanel } from './ChartIndicatorsPanel';
import { ChartPeriodStrip } from './ChartPeriodStrip';
import styles from './ChartSettingsRow.module.css';
import { ChartTypeStrip } from './ChartTypeStrip';
import type { ChartHolder } from './model/chartHolder';
import { type ChartSettings, viewChartTypeOf, viewChartTypes } from './model/chartSettings';

interface Props {
  readonly holder: ChartHolder;
  readonly settings: ChartSettings;
  readonly onFullScreen: () => void;
}

export function ChartSettingsRow({ holder, settings, onFullScreen }: Props) {
  const { t } = useTexts();
  const [sheet, setSheet] = useState<'types' | 'indicators'>();
  const close = (): void => setSheet(undefined);
  return (
    <div className={styles.row}>
      <IconButton
        icon={viewChartTypes[viewChartTypeOf(settings)].icon}
        label={t('trading_chart_type')}
        tone="primary"
        size={22}
        onPress={() => setSheet('types')}
      />
      <IconButton
        icon="indicators"
        label={t('trading_chart_indicators_label')}
        tone="quiet"
        size={22}
        onPress={() => setSheet('indicators')}
      />
      <ChartPeriodStrip holder={holder} period={settings.period} />
      <IconButton icon="expand" label={t('chart_label_full_screen')} tone="quiet" size={20} onPress={onFullScreen} />

      <Sheet isOpen={sheet === 'types'} onClose={close} title={t('trading_chart_type')}>
        <ChartTypeStrip holder={holder} settings={settings} onClose={close} />
      </Sheet>
      <Sheet isOpen={sheet === 'indicators'} onClose={close} title={t('trading_chart_indicators_label')}>
        <ChartIndicatorsPanel holder={holder} settings={settings} />
      </Sheet>
    </div>
  );
}
