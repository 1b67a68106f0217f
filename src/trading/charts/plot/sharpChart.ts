import { type Chart, init, type Options } from 'klinecharts';

/**
 * The package asks the browser for a canvas's size in pixels of the screen that is really there. Where another screen is played,
 * as in a browser's phone view, that blurs the picture. Without an observer it goes by the pixel ratio, as it does in Safari;
 * whoever makes the chart tells it when its place changes.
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
