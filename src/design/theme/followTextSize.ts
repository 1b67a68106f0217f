import { isIPhone } from '../../core/isIPhone';

const font = '-apple-system-body';
const usual = 17;

const followsPhone = (): boolean => isIPhone() && CSS.supports('font', font);

function take(): void {
  const { style } = document.documentElement;
  style.font = font;
  const size = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  style.font = '';
  style.fontSize = `${(100 * size) / usual}%`;
}

/** iOS exposes the user's text size only through the size of a system font. Elsewhere `rem` follows it automatically. */
export function followTextSize(): () => void {
  if (!followsPhone()) return () => undefined;
  take();
  // The user changes it in the phone's settings, while the app is in the background.
  document.addEventListener('visibilitychange', take);
  return () => document.removeEventListener('visibilitychange', take);
}
