import { createMemoryHistory } from '@tanstack/react-router';
import { expect, it } from 'vitest';
import { AppNavigation } from './appNavigation';
import { openArrivals, PendingLink } from './pendingLink';

function app(path: string, isOpen: boolean) {
  const links = new PendingLink();
  const navigation = new AppNavigation(createMemoryHistory({ initialEntries: [path] }));
  openArrivals(links, navigation, () => isOpen);
  return { links, shown: () => navigation.history.location.href };
}

it('opens a link once if the app is unlocked', () => {
  const { links, shown } = app('/1001/markets', true);
  links.set('/1001/portfolio?portfolio-page-type=history');
  expect([shown(), links.take()]).toEqual(['/1001/portfolio?portfolio-page-type=history', undefined]);
});

it.each([
  ['locked', '/access-code', false],
  ['still loading', '/', true],
])('keeps a link while the app is %s', (_, path, isOpen) => {
  const { links, shown } = app(path, isOpen);
  links.set('/insights');
  expect([shown(), links.take(), links.take()]).toEqual([path, '/insights', undefined]);
});

it.each([
  '//evil.example/insights',
  '/\\evil.example',
  '/\t/evil.example/insights',
  '/\t/[',
  'https://evil.example/',
  'javascript:alert(1)',
  '/no/such/page',
  '/browser/javascript%3Aalert(1)',
  '/browser/%E0%A4%A',
  '',
])('ignores the link "%s"', (link) => {
  const { links, shown } = app('/1001/markets', true);
  links.set(link);
  expect([shown(), links.take()]).toEqual(['/1001/markets', undefined]);
});

it('drops links of the previous client', () => {
  const links = new PendingLink();
  links.keep('/1001/portfolio');
  links.forget();
  links.keep('/1001/markets');
  expect(links.take()).toBeUndefined();
});
