const two = (value: number): string => String(value).padStart(2, '0');

/** 65 000 ms → `01:05`, with hours `0:01:05`. */
export function formatDurationClock(milliseconds: number, { showHours = true } = {}): string {
  const seconds = Math.floor(milliseconds / 1000);
  const clock = `${two(Math.floor(seconds / 60) % 60)}:${two(seconds % 60)}`;
  return showHours ? `${Math.floor(seconds / 3600)}:${clock}` : clock;
}
