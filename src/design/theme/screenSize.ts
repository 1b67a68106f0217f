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

const isTyping = (): boolean =>
  document.activeElement?.matches('input:not([type=checkbox], [type=radio], [inputmode=none]), textarea') ?? false;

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
  /** Without a touch screen, only the user makes the window lower. */
  const hasTouch = matchMedia('(any-pointer: coarse)');
  const isKeyboardOpen = (): boolean => hasTouch.matches && isTyping() && app.clientHeight < lastHeight;

  const resize = (): void => {
    const { clientWidth, clientHeight } = app;
    // Only the keyboard has opened: the scale factors must not change.
    if (clientWidth === lastWidth && isKeyboardOpen()) return;
    [lastWidth, lastHeight] = [clientWidth, clientHeight];
    const { width, height, text } = scaleFactors(clientWidth, clientHeight);
    style.setProperty('--w', width.toFixed(3));
    style.setProperty('--h', height.toFixed(3));
    style.setProperty('--t', text.toFixed(3));
  };
  let covered = 0;
  const measure = (): number => Math.max(0, Math.floor(window.innerHeight - (view?.height ?? window.innerHeight)));
  const uncover = (): void => {
    // While the user has zoomed in, they control the view.
    if (view?.scale !== 1) return;
    covered = measure();
    style.setProperty('--keyboard', `${covered}px`);
    style.setProperty('--view-top', `${covered > 0 ? Math.round(view.offsetTop) : 0}px`);
    // Hides navigation elements while the keyboard is open.
    document.documentElement.toggleAttribute('data-keyboard', isKeyboardOpen());
    if (isTyping()) document.activeElement?.scrollIntoView({ block: 'nearest' });
  };
  // Apps on an iPhone's home screen hear of the keyboard's end before it can be measured, or not at all.
  const checkSoon = (): void => {
    for (const delay of [100, 400, 900]) setTimeout(() => measure() !== covered && uncover(), delay);
    // A tablet with a keyboard of its own looked as if the one on its screen had opened, if it was turned while a field had the focus.
    setTimeout(() => {
      if (isTyping()) return;
      resize();
      uncover();
    }, 1000);
  };

  const observer = new ResizeObserver(resize);
  observer.observe(app);
  for (const type of ['resize', 'scroll'] as const) view?.addEventListener(type, uncover);
  view?.addEventListener('resize', checkSoon);
  for (const type of ['focusout', 'visibilitychange'] as const) document.addEventListener(type, checkSoon);
  return () => {
    observer.disconnect();
    for (const type of ['resize', 'scroll'] as const) view?.removeEventListener(type, uncover);
    view?.removeEventListener('resize', checkSoon);
    for (const type of ['focusout', 'visibilitychange'] as const) document.removeEventListener(type, checkSoon);
  };
}
