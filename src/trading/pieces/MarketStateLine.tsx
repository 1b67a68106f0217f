import { useEffect, useRef } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { everySecond } from '../model/everySecond';
import { marketStateText } from '../model/marketStateText';
import type { MarketState } from '../model/marketStatus';

interface Props {
  readonly state: MarketState;
  readonly write?: typeof marketStateText;
}

/** "Market close in 3:05:07". Counted from the clock, so that it is right after a pause as well. */
export function MarketStateLine({ state, write = marketStateText }: Props) {
  const { t } = useTexts();
  const line = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    if (!state.nextChange) return;
    return everySecond(() => {
      if (line.current) line.current.textContent = write(state, Date.now(), t);
    });
  }, [state, write, t]);
  // A key for each state: React must not patch a text that the clock has changed.
  return (
    <span key={`${state.isOpen} ${state.nextChange?.getTime()}`} ref={line}>
      {write(state, Date.now(), t)}
    </span>
  );
}
