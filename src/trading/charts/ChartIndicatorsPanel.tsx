import type { ReactNode } from 'react';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './ChartIndicatorsPanel.module.css';
import type { ChartHolder } from './model/chartHolder';
import type { ChartSettings } from './model/chartSettings';

interface Props {
  readonly holder: ChartHolder;
  readonly settings: ChartSettings;
}

const mainRows = [
  ['MA', 'trading_chart_indicator_moving_average'],
  ['BOLL', 'trading_chart_indicator_bollinger_bands'],
] as const;

const secondaryRows = [
  ['MACD', 'trading_chart_trade_indicator_macd'],
  ['KDJ', 'trading_chart_trade_indicator_kdj'],
  ['RSI', 'trading_chart_trade_indicator_relative_strength'],
  ['WR', 'trading_chart_trade_indicator_williams_percent_range'],
  ['CCI', 'trading_chart_trade_indicator_commodity_channel'],
] as const;

/** One indicator in the main chart and one below it. A second press removes it. */
export function ChartIndicatorsPanel({ holder, settings: { mainState, secondaryState, isVolumeHidden } }: Props) {
  const { t } = useTexts();
  return (
    <div className={styles.panel}>
      <Section title={t('trading_chart_primary_chart_label')}>
        {mainRows.map(([state, key]) => (
          <Row
            key={state}
            label={t(key)}
            isOn={state === mainState}
            onPress={() => holder.add({ type: 'ChangeMainState', mainState: state === mainState ? 'NONE' : state })}
          />
        ))}
      </Section>
      <Section title={t('trading_chart_subcharts_label')}>
        <Row
          label={t('trading_chart_trade_volume_subchart')}
          isOn={!isVolumeHidden}
          onPress={() => holder.add({ type: 'ChangeVolumeVisibility', isVolumeHidden: !isVolumeHidden })}
        />
      </Section>
      <Section title={t('trading_chart_secondary_chart_label')}>
        {secondaryRows.map(([state, key]) => (
          <Row
            key={state}
            label={t(key)}
            isOn={state === secondaryState}
            onPress={() => holder.add({ type: 'ChangeSecondaryState', secondaryState: state === secondaryState ? 'NONE' : state })}
          />
        ))}
      </Section>
    </div>
  );
}

function Section({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <fieldset className={styles.section}>
      <legend>{title}</legend>
      {children}
    </fieldset>
  );
}

function Row({ label, isOn, onPress }: { readonly label: string; readonly isOn: boolean; readonly onPress: () => unknown }) {
  return (
    <button type="button" className={styles.row} aria-pressed={isOn} onClick={onPress}>
      <span className={styles.label}>{label}</span>
      <span className={styles.mark}>
        <Icon name={isOn ? 'minus' : 'plus'} size={16} />
      </span>
    </button>
  );
}
