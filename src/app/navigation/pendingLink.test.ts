import { createMemoryHistory } from '@tanstack/react-router';
import { expect, it } from 'vitest';
import { AppNavigation } from './appNavigation';
import { openArrivals, PendingLink } from './pendingLink';

function app(path: string, access: 'now' | 'afterSignIn' | 'later') {
  const links = new PendingLink();
  const navigation = new AppNavigation(createMemoryHistory({ initialEntries: [path] }));
  openArrivals(links, navigation, () => access);
  return { links, history: navigation.history, shown: () => navigation.history.location.href };
}

it('opens a link once if the user may see it', () => {
  const { links, shown } = app('/1001/markets', 'now');
  links.set('/1001/portfolio?portfolio-page-type=history');
  expect([shown(), links.take()]).toEqual(['/1001/portfolio?portfolio-page-type=history', undefined]);
});

it('starts the open page anew if a link leads to it', () => {
  const { links, history } = app('/1001/portfolio', 'now');
  const actions: string[] = [];
  history.subscribe(({ action }) => actions.push(action.type));
  links.set('/1001/portfolio');
  expect(actions).toEqual(['REPLACE']);
});

it.each([
  ['while the app is locked', '/access-code', 'later', '/access-code'],
  ['while the app is still loading', '/', 'now', '/'],
  ['right after the access code', '/access-code', 'now', '/access-code'],
  ['until the sign-in, to which it leads', '/start', 'afterSignIn', '/login'],
  ['until the sign-in that has begun', '/login?login-type=email', 'afterSignIn', '/login?login-type=email'],
] as const)('keeps a link %s', (_, path, access, expected) => {
  const { links, shown } = app(path, access);
  links.set('/insights');
  expect([shown(), links.take(), links.take()]).toEqual([expected, '/insights', undefined]);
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
  const { links, shown } = app('/1001/markets', 'now');
  links.set(link);
  expect([shown(), links.take()]).toEqual(['/1001/markets', undefined]);
});

it('drops links of the previous user', () => {
  const links = new PendingLink();
  links.keep('/1001/portfolio');
  links.forget();
  links.keep('/1001/markets');
  expect(links.take()).toBeUndefined();
});
