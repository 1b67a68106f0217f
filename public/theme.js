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
// Nothing else runs if the app's first script cannot be loaded.
addEventListener('error', ({ target }) => target.type === 'module' && setTimeout(() => location.reload(), 3000), true);
