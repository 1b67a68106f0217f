import { formatDays } from '../../l10n/formatDays';
import { formatDurationClock } from '../../l10n/formatDurationClock';
import type { TextsInUse } from '../../l10n/texts';
import type { MarketState } from '../model/symbols/marketStatus';

const day = 24 * 60 * 60 * 1000;

/** To the nearest second, from two days on in days. */
const countdownText = (milliseconds: number): string =>
  milliseconds >= 2 * day
    ? formatDays(Math.floor(milliseconds / day))
    : formatDurationClock(Math.max(0, Math.round(milliseconds / 1000)) * 1000);

/** Whether the market is open, and the time until that changes. */
export function marketStateText({ isOpen, nextChange }: MarketState, now: number, t: TextsInUse['t']): string {
  if (!nextChange) return t(isOpen ? 'trade_market_is_open_label' : 'trade_market_is_closed_label');
  const label = t(isOpen ? 'trade_market_close_in_widget' : 'trade_market_open_in_widget');
  const countdown = countdownText(nextChange.getTime() - now);
  // In Arabic, "two days" has another form after a preposition.
  return `${label} ${countdown.replace('يومان', 'يومين')}`;
}

/** Time until a closed market opens. */
export function openingText({ nextChange }: MarketState, now: number, t: TextsInUse['t']): string {
  if (!nextChange) return '';
  const wait = nextChange.getTime() - now;
  return wait > 0 ? countdownText(wait) : t('trading_session_opening');
}
