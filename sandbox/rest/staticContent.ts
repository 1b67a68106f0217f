import { Failure } from '../http/failure';
import { escaped } from '../http/html';
import type { Routes } from '../http/routes';
import type { World } from '../world';
import { newsPicture } from './newsPicture';

const colors = ['#1f47cd', '#287448', '#985900', '#7a3fb0', '#0f6f82', '#b0366b'];

/** Generated images. */
export function staticContentRoutes(routes: Routes, { market }: World): void {
  routes.open('GET', '/static-content/symbols/:name/icon.svg', (call) => {
    const instrument = market.find(call.parameter('name'));
    if (!instrument) throw new Failure(404);
    call.reply.type('image/svg+xml').header('cache-control', 'public, max-age=86400');
    const color = colors[[...instrument.name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % colors.length];
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><circle cx="20" cy="20" r="20" fill="${color}"/>${label(instrument.name.charAt(0), 20, 27, 20)}</svg>`;
  });

  routes.open('GET', '/static-content/news/:file', (call) => {
    const [, motif = '', seed = '0', size = '800'] = /^(\w+)(?:-(\d+)-(24|300|800))?\.svg$/.exec(call.parameter('file')) ?? [];
    const width = Number(size);
    const picture = newsPicture(motif, Number(seed), width, Math.round(width / 1.5));
    if (picture === undefined) throw new Failure(404);
    call.reply.type('image/svg+xml').header('cache-control', 'public, max-age=86400');
    return picture;
  });
}

function label(text: string, x: number, y: number, size: number): string {
  return `<text x="${x}" y="${y}" font-family="Roboto, sans-serif" font-size="${size}" font-weight="600" fill="#fff" text-anchor="middle">${escaped(text)}</text>`;
}
