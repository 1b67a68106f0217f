// Runs before the first paint, when the app's settings cannot be read yet. Without a choice the theme follows the device.
(() => {
  let theme = matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
  try {
    theme = localStorage.getItem('theme') || theme;
  } catch {
    // Storage is blocked.
  }
  document.documentElement.dataset.theme = theme;
  // The browser's own bar, too.
  const bars = [...document.querySelectorAll('meta[name="theme-color"]')];
  const color = bars.find(({ media }) => media.includes(theme))?.content;
  if (color) for (const bar of bars) bar.content = color;
})();
// Nothing else runs if the app's first scripts cannot be loaded.
addEventListener('error', ({ target }) => target.type === 'module' && setTimeout(startAgain, 3000), true);

async function startAgain() {
  // The browser may have kept wrong responses. Ends at the first that is still wrong: the page reloads until the server is right.
  const isRight = async (file, cache) => {
    const response = await fetch(file, { cache, signal: AbortSignal.timeout?.(60_000) });
    await response.blob();
    return response.ok && /script|css/i.test(response.headers.get('content-type'));
  };
  try {
    for (const { src, href } of document.querySelectorAll('script[type=module], link[href^="/assets/"]')) {
      if (!(await isRight(src || href, 'default')) && !(await isRight(src || href, 'reload'))) break;
    }
  } finally {
    location.reload();
  }
}
