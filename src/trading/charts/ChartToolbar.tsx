import { Icon, type IconName } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import styles from './ChartToolbar.module.css';
import type { ChartHolder, SymbolCandleChartMenuItem } from './model/chartHolder';

interface Props {
  readonly holder: ChartHolder;
  readonly openedMenu: SymbolCandleChartMenuItem;
  readonly isSideways: boolean;
  /** If the phone itself is rotated, the button closes the full-screen chart instead of rotating it. */
  readonly onLeave: (() => void) | undefined;
}

interface Item {
  readonly icon: IconName;
  readonly label: string;
  readonly isOpen?: boolean;
  readonly onPress: () => unknown;
}

export function ChartToolbar({ holder, openedMenu, isSideways, onLeave }: Props) {
  const { t } = useTexts();

  const panel = (menu: Exclude<SymbolCandleChartMenuItem, 'none'>, icon: IconName, label: string): Item => ({
    icon,
    label,
    isOpen: menu === openedMenu,
    onPress: () => holder.add(menu === openedMenu ? { type: 'CloseMenu' } : { type: 'ChangeOpenedMenu', menu }),
  });
  const panels = [
    panel('chartTypes', 'candles', t('trading_chart_type')),
    panel('periods', 'clock', t('chart_periods')),
    panel('indicators', 'indicators', t('trading_chart_indicators_label')),
  ];
  const turn: Item = {
    icon: 'turnScreen',
    label: isSideways ? t('chart_label_vertical_view') : t('trading_chart_horizontal_view_label'),
    onPress: () => holder.add({ type: 'ChangeRotation', isLandscape: !isSideways }),
  };
  const last: Item = onLeave ? { icon: 'close', label: t('label_close'), onPress: onLeave } : turn;

  return (
    <div
      className={styles.toolbar}
      role="toolbar"
      aria-orientation={isSideways ? 'vertical' : 'horizontal'}
      data-sideways={isSideways || undefined}
    >
      {[...(isSideways ? panels.reverse() : panels), last].map(({ icon, label, isOpen, onPress }) => (
        <button key={icon} type="button" className={styles.item} aria-label={label} aria-expanded={isOpen} onClick={onPress}>
          <Icon name={icon} size={22} />
          {!isSideways && <span>{label}</span>}
        </button>
      ))}
    </div>
  );
}
