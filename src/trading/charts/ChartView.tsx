import { useState } from 'react';
import { createPortal } from 'react-dom';
import { Loggers } from '../../core/log/loggers';
import { useService } from '../../core/services';
import { useHolder, useHolderState } from '../../core/state/useHolder';
import { StateView } from '../../design/feedback/StateView';
import { CandleView } from './CandleView';
import { ChartSettingsRow } from './ChartSettingsRow';
import { ChartSkeleton } from './ChartSkeleton';
import styles from './ChartView.module.css';
import { FullScreenChart } from './FullScreenChart';
import { CandleChartRepository, type ChartSymbol } from './model/candleChartRepository';
import { ChartHolder } from './model/chartHolder';
import { PlotPlace } from './PlotPlace';

interface Props {
  readonly accountId: string;
  readonly symbol: ChartSymbol;
}

/** The chart of an instrument with its settings. Fills the available space. */
export function ChartView(props: Props) {
  // Keyed, so that no state is shared between charts.
  return <SymbolChart key={`${props.accountId} ${props.symbol.id}`} {...props} />;
}

function SymbolChart({ accountId, symbol }: Props) {
  const repository = useService(CandleChartRepository);
  const log = useService(Loggers).get('flowTrading');
  const holder = useHolder(() => new ChartHolder({ accountId, symbol, repository, log }));
  const state = useHolderState(holder);
  const [host] = useState(() => document.createElement('div'));
  const [isFullScreen, setFullScreen] = useState(false);
  return (
    <StateView state={state} loading={<ChartSkeleton />}>
      {(model) => (
        <section className={styles.view}>
          {isFullScreen ? <div className={styles.gap} /> : <PlotPlace host={host} />}
          {/* Rendered after its container: the canvas takes its size and colours from there. */}
          {createPortal(<CandleView holder={holder} model={model} />, host)}
          <ChartSettingsRow holder={holder} settings={model.settings} onFullScreen={() => setFullScreen(true)} />
          <FullScreenChart isOpen={isFullScreen} onClose={() => setFullScreen(false)} holder={holder} model={model} host={host} />
        </section>
      )}
    </StateView>
  );
}
