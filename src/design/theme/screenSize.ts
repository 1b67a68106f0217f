interface ScaleFactors {
  readonly width: number;
  readonly height: number;
  readonly text: number;
}

const design = { width: 375, height: 812 };

/** How much larger the screen is than the one the app is drawn for. */
export function scaleFactors(width: number, height: number): ScaleFactors {
  const isUpright = width < height;
  const byWidth = Math.min(2, isUpright ? width / design.width : height / design.height);
  const byHeight = Math.min(2, isUpright ? height / design.height : width / design.width);
  return { width: byWidth, height: byHeight, text: Math.min(1.5, Math.max(byWidth, byHeight)) };
}

const isTyping = (): boolean => document.activeElement?.matches('input:not([type=checkbox], [type=radio]), textarea') ?? false;

/**
 * Keeps the factors in the style properties `--w`, `--h`, `--t`, and in `--view-top` and `--keyboard` what the on-screen keyboard
 * pushes out above and covers below. On some phones it lies over the page, on others the page shrinks: pages and layers fill what
 * is left to see, and the field that is typed into stays in it.
 */
export function followScreenSize(app: HTMLElement): () => void {
  const { style } = document.documentElement;
  const view = window.visualViewport;
  let lastWidth = 0;
  let lastHeight = 0;

  const resize = (): void => {
    const { clientWidth, clientHeight } = app;
    // A keyboard takes room, it does not make a smaller phone.
    if (clientWidth === lastWidth && clientHeight < lastHeight && isTyping()) return;
    [lastWidth, lastHeight] = [clientWidth, clientHeight];
    const { width, height, text } = scaleFactors(clientWidth, clientHeight);
    style.setProperty('--w', width.toFixed(3));
    style.setProperty('--h', height.toFixed(3));
    style.setProperty('--t', text.toFixed(3));
  };
  const uncover = (): void => {
    // Whoever looks closer moves the view himself.
    if (view?.scale !== 1) return;
    const covered = Math.max(0, Math.floor(window.innerHeight - view.height));
    style.setProperty('--keyboard', `${covered}px`);
    style.setProperty('--view-top', `${covered > 0 ? Math.round(view.offsetTop) : 0}px`);
    // What only leads away from the page makes room.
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
