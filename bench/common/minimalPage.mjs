import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from '../../scripts/prepare.mjs';

const chartPackage = readFileSync(join(root, 'node_modules/klinecharts/dist/umd/klinecharts.min.js'), 'utf8');

/** What the app shows, as plain HTML with its styles. */
export const copyPage = (page) =>
  page.evaluate(() => {
    const all = (selector) => [...document.querySelectorAll(selector)].map((element) => element.outerHTML).join('');
    const { lang, dataset } = document.documentElement;
    return {
      html: `lang="${lang}" data-theme="${dataset.theme}"`,
      styles: all('link[rel=stylesheet], style'),
      dialog: all('dialog[open]'),
      content: document.getElementById('root').innerHTML,
    };
  });

/** Runs in the minimal page: a press opens the dialog, or slides the next page over this one and draws the chart. */
function prepare({ dialog, content }) {
  const root = document.getElementById('root');
  const draw = (place) => {
    const candles = Array.from({ length: 150 }, (_, minute) => {
      const open = 1.1 + Math.sin(minute) / 1000;
      return { timestamp: minute * 60_000, open, high: open + 0.001, low: open - 0.001, close: open + 0.0005, volume: 10 };
    });
    place.replaceChildren();
    const chart = window.klinecharts.init(place);
    chart.setSymbol({ ticker: 'EURUSD', pricePrecision: 5, volumePrecision: 0 });
    chart.setPeriod({ type: 'minute', span: 1 });
    chart.setDataLoader({ getBars: ({ callback }) => callback(candles) });
  };
  const openDialog = () => {
    root.insertAdjacentHTML('beforeend', dialog);
    const element = root.querySelector('dialog[open]');
    element.removeAttribute('open');
    element.showModal();
    element.firstElementChild.animate([{ transform: 'translateY(100%)' }, { transform: 'none' }], 320);
  };
  const openPage = () => {
    const update = () => {
      root.innerHTML = content;
      root.querySelectorAll('[data-drawn]').forEach(draw);
    };
    document.startViewTransition({ update, types: ['open', 'whole'] });
  };
  addEventListener('click', dialog ? openDialog : openPage);
}

/** A page with the content of `before`; a press shows that of `after`. */
export const minimalPage = (before, after) => `<!doctype html>
<html ${before.html}>
  <head><meta charset="utf-8" /><meta name="viewport" content="width=device-width, initial-scale=1" />${after.styles}</head>
  <body>
    <div id="root">${before.content}</div>
    <script>${chartPackage}</script>
    <script>(${prepare})(${JSON.stringify(after).replaceAll('<', '\\u003c')})</script>
  </body>
</html>`;
