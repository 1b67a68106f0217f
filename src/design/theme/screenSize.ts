interface ScaleFactors {
  readonly width: number;
  readonly height: number;
  readonly text: number;
}

const design = { width: 375, height: 812 };

/** Ratio between the real screen and the design size. */
export function scaleFactors(width: number, height: number): ScaleFactors {
  const isUpright = width < height;
  const byWidth = Math.min(2, isUpright ? width / design.width : height / design.height);
  const byHeight = Math.min(2, isUpright ? height / design.height : width / design.width);
  return { width: byWidth, height: byHeight, text: Math.min(1.5, Math.max(byWidth, byHeight)) };
}

const isTyping = (): boolean => document.activeElement?.matches('input:not([type=checkbox], [type=radio]), textarea') ?? false;

/**
 * Sets the scale factors `--w`, `--h` and `--t`, and the parts of the page that the on-screen keyboard hides: `--view-top`
 * above, `--keyboard` below. On some phones the keyboard covers the page, on others the page shrinks. Pages and layers fill
 * the visible rest, and the focused field stays in it.
 */
export function followScreenSize(app: HTMLElement): () => void {
  const { style } = document.documentElement;
  const view = window.visualViewport;
  let lastWidth = 0;
  let lastHeight = 0;

  const resize = (): void => {
    const { clientWidth, clientHeight } = app;
    // Only the keyboard has opened: the scale factors must not change.
    if (clientWidth === lastWidth && clientHeight < lastHeight && isTyping()) return;
    [lastWidth, lastHeight] = [clientWidth, clientHeight];
    const { width, height, text } = scaleFactors(clientWidth, clientHeight);
    style.setProperty('--w', width.toFixed(3));
    style.setProperty('--h', height.toFixed(3));
    style.setProperty('--t', text.toFixed(3));
  };
  const uncover = (): void => {
    // While the user has zoomed in, they control the view.
    if (view?.scale !== 1) return;
    const covered = Math.max(0, Math.floor(window.innerHeight - view.height));
    style.setProperty('--keyboard', `${covered}px`);
    style.setProperty('--view-top', `${covered > 0 ? Math.round(view.offsetTop) : 0}px`);
    // Hides navigation elements while the keyboard is open.
    document.documentElement.toggleAttribute('data-keyboard', isTyping() && app.clientHeight < lastHeight);
    if (isTyping()) document.activeElement?.scrollIntoView({ block: 'nearest' });
  };

  const observer = new ResizeObserver(resize);
  observer.observe(app);
  view?.addEventListener('resize', uncover);
  view?.addEventListener('scroll', uncover);
  return () => {
    observer.disconnect();
    view?.removeEventListener('resize', uncover);
    view?.removeEventListener('scroll', uncover);
  };
}
