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

/** Keeps the factors and the height of the on-screen keyboard in the style properties `--w`, `--h`, `--t` and `--keyboard`. */
export function followScreenSize(app: HTMLElement): () => void {
  const { style } = document.documentElement;
  const view = window.visualViewport;

  const resize = (): void => {
    const { width, height, text } = scaleFactors(app.clientWidth, app.clientHeight);
    style.setProperty('--w', width.toFixed(3));
    style.setProperty('--h', height.toFixed(3));
    style.setProperty('--t', text.toFixed(3));
  };
  const uncover = (): void => {
    const covered = view && view.scale === 1 ? Math.max(0, window.innerHeight - view.height - view.offsetTop) : 0;
    style.setProperty('--keyboard', `${Math.round(covered)}px`);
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
