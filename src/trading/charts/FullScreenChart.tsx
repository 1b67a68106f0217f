import { useEffect, useRef } from 'react';
import { IconButton } from '../../design/controls/IconButton';
import { Modal } from '../../design/layers/Modal';
import { PageTitle } from '../../design/page/PageTitle';
import { ToastPlace } from '../../design/toastPlace/ToastPlace';
import { useMedia } from '../../design/useMedia';
import { useTexts } from '../../l10n/useTexts';
import { SymbolIcon } from '../pieces/SymbolIcon';
import { ChartMenuPanel } from './ChartMenuPanel';
import { ChartToolbar } from './ChartToolbar';
import styles from './FullScreenChart.module.css';
import type { ChartHolder, SymbolCandleChartModel } from './model/chartHolder';
import { labelOf } from './model/chartSettings';
import { PlotPlace } from './PlotPlace';
import { turnPointers } from './turnPointers';

interface Props {
  readonly isOpen: boolean;
  readonly onClose: () => void;
  readonly holder: ChartHolder;
  readonly model: SymbolCandleChartModel;
  /** Contains the chart of the page below. */
  readonly host: HTMLElement;
}

/** None: the candles are in their new place at once, and would be missing until the layer has come or gone. */
const motion = { from: 'none', duration: 0, easing: 'linear' };

/** The same chart in full screen, in portrait or landscape. */
export function FullScreenChart({ isOpen, onClose, holder, model: { settings, openedMenu, isLandscape }, host }: Props) {
  const { t, message } = useTexts();
  const panel = useRef<HTMLDivElement>(null);
  const isWide = useMedia('(orientation: landscape)');
  const isLow = useMedia('(max-height: 500px)');
  const isPhoneTurned = isWide && isLow;
  const isSideways = isLandscape || isPhoneTurned;
  const { name, description } = holder.symbol;

  const isLayerTurned = isOpen && isLandscape && !isWide;
  useEffect(() => (isLayerTurned && panel.current ? turnPointers(panel.current) : undefined), [isLayerTurned]);

  const leave = (): void => {
    // Resets to portrait for the next time.
    void holder.add({ type: 'ChangeRotation', isLandscape: false });
    onClose();
  };
  const goBack = (): void => {
    if (openedMenu !== 'none') void holder.add({ type: 'CloseMenu' });
    else if (isLandscape && !isPhoneTurned) void holder.add({ type: 'ChangeRotation', isLandscape: false });
    else leave();
  };

  return (
    <Modal isOpen={isOpen} onClose={goBack} panel={panel} motion={motion} label={name}>
      <div ref={panel} className={styles.layer} tabIndex={-1} data-sideways={isSideways || undefined}>
        {!isSideways && (
          <header className={styles.header} data-bar>
            {/* Not "Back": the second tap of a double tap would also press that button of the page below. */}
            <IconButton icon="back" label={t('label_close')} onPress={leave} />
            <SymbolIcon name={name} symbol={holder.symbol} />
            <div className={styles.names}>
              <PageTitle>{name}</PageTitle>
              <p>{message(description)}</p>
            </div>
          </header>
        )}
        <div className={styles.chart}>
          <p className={styles.subject} aria-hidden="true">
            {name} <span>{labelOf(settings.period)}</span>
          </p>
          {isOpen && <PlotPlace host={host} />}
          <div className={styles.toasts}>
            <ToastPlace />
          </div>
          {openedMenu !== 'none' && <ChartMenuPanel holder={holder} menu={openedMenu} settings={settings} />}
        </div>
        <ChartToolbar holder={holder} openedMenu={openedMenu} isSideways={isSideways} onLeave={isPhoneTurned ? leave : undefined} />
      </div>
    </Modal>
  );
}
