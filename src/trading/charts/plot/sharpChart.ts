import { type Chart, init, type Options } from 'klinecharts';

/**
 * The package asks the browser for the canvas size in device pixels, which is blurred when another screen is emulated.
 * Without `ResizeObserver` it uses the pixel ratio, as in Safari; then the caller has to report size changes.
 */
export function sharpChart(element: HTMLElement, options?: Options): Chart | null {
  const Observer = window.ResizeObserver;
  Reflect.set(window, 'ResizeObserver', undefined);
  try {
    return init(element, options);
  } finally {
    window.ResizeObserver = Observer;
  }
}
