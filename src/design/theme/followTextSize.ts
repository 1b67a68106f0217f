const font = '-apple-system-body';
const usual = 17;

const followsPhone = (): boolean => globalThis.CSS?.supports('font', font) && CSS.supports('-webkit-touch-callout', 'none');

function take(): void {
  const { style } = document.documentElement;
  style.font = font;
  const size = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  style.font = '';
  style.fontSize = `${(100 * size) / usual}%`;
}

/** iPhones tell the text size that their owner reads with only through the size of one font. Elsewhere `rem` follows by itself. */
export function followTextSize(): () => void {
  if (!followsPhone()) return () => undefined;
  take();
  // It is changed in the phone's settings, with the app in the background.
  document.addEventListener('visibilitychange', take);
  return () => document.removeEventListener('visibilitychange', take);
}
