import { twoDigits } from '../core/twoDigits';

/** 65 000 ms → `01:05`, with hours `0:01:05`. */
export function formatDurationClock(milliseconds: number, { showHours = true } = {}): string {
  const seconds = Math.floor(milliseconds / 1000);
  const clock = `${twoDigits(Math.floor(seconds / 60) % 60)}:${twoDigits(seconds % 60)}`;
  return showHours ? `${Math.floor(seconds / 3600)}:${clock}` : clock;
}
