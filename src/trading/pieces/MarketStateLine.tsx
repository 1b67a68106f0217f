import { useCallback } from 'react';
import { brokerClock } from '../../core/brokerClock';
import { useLiveText } from '../../design/useLiveText';
import { useTexts } from '../../l10n/useTexts';
import type { MarketState } from '../model/symbols/marketStatus';
import { everySecond } from './everySecond';
import { marketStateText } from './marketStateText';

interface Props {
  readonly state: MarketState;
  readonly write?: typeof marketStateText;
}

/** "Market close in 3:05:07". Calculated from the broker's clock, so that it is right after a pause. */
export function MarketStateLine({ state, write = marketStateText }: Props) {
  const { t } = useTexts();
  const update = useCallback(
    (text: Text) => {
      text.data = write(state, brokerClock.now(), t);
    },
    [state, write, t],
  );
  return <span ref={useLiveText<HTMLSpanElement>(everySecond, update)} />;
}
