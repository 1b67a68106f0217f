import {
  createRootRoute,
  createRoute,
  createRouter,
  lazyRouteComponent,
  Outlet,
  type ParsedLocation,
  redirect,
} from '@tanstack/react-router';
import { Fragment } from 'react';
import { fetchCode } from '../../core/async/fetchCode';
import { keysOf } from '../../core/keysOf';
import { type RouteName, routes } from '../../core/routing/routes';
import { PageFailure, PageNotFound } from '../error/PageFailure';
import type { AppNavigation } from '../navigation/appNavigation';
import { KeptPlace } from '../navigation/KeptPlace';
import type { PendingLink } from '../navigation/pendingLink';
import { type GuardFacts, type GuardName, runGuards } from './guards';
import { OfClient } from './OfClient';
import { movePage, pageMotion } from './pageMotion';
import { type PageEntry, pages } from './pages';

interface RouterParts {
  readonly navigation: AppNavigation;
  readonly pendingLink: PendingLink;
  /** Resolves when all that these guards ask for is known. */
  readonly facts: (guards: readonly GuardName[]) => Promise<GuardFacts>;
}

/** What a page is given: its address, read; and what the page before handed over. */
interface Handed {
  readonly Page: Awaited<ReturnType<PageEntry['load']>>;
  readonly params: Readonly<Record<string, unknown>>;
  readonly extra: unknown;
  readonly href: string;
}

interface Address {
  readonly params: Readonly<Record<string, unknown>>;
  readonly fault?: unknown;
}

interface Entry {
  readonly location: ParsedLocation;
  readonly params: Readonly<Record<string, string>>;
}

/** An address that cannot be read is told only to whoever may open its page at all. */
function read(name: RouteName, { searchStr }: ParsedLocation, path: Readonly<Record<string, string>>): Address {
  try {
    return { params: routes[name].read(path, new URLSearchParams(searchStr)) };
  } catch (fault) {
    return { params: path, fault };
  }
}

export function buildAppRouter({ navigation, pendingLink, facts }: RouterParts) {
  const root = createRootRoute({ component: Outlet });
  const home = createRoute({
    getParentRoute: () => root,
    id: 'home',
    beforeLoad: async () => ({ Frame: (await fetchCode(() => import('../home/HomeFrame'))).HomeFrame }),
    component: function Home() {
      const { Frame } = home.useRouteContext();
      return (
        <OfClient>
          <Frame />
        </OfClient>
      );
    },
  });

  async function enter(name: RouteName, { load, guards = [], alone }: PageEntry, { location, params: path }: Entry): Promise<Handed> {
    const { params, fault } = read(name, location, path);
    if (guards.length > 0) {
      const known = await facts(guards);
      const instead = runGuards(guards, known, { location: location.href, params });
      if (instead !== undefined && instead !== location.href) {
        const isTooEarly = guards.includes('signedIn') && known.session.status !== 'authorized';
        // A step back may lead to a page of somebody who has left: only a client who stays is brought there again.
        const isOwn = !navigation.isReturn || known.session.hasCode;
        if (isTooEarly && !fault && isOwn) pendingLink.keep(location.href);
        throw redirect({ href: instead, replace: true });
      }
    }
    if (fault) throw fault;
    const extra = navigation.handover(location.state);
    const elsewhere = extra === undefined ? alone?.(params) : undefined;
    if (elsewhere !== undefined) throw redirect({ href: elsewhere, replace: true });
    return { Page: await fetchCode(load), params, extra, href: location.href };
  }

  const entries = keysOf(pages).map((name): [RouteName, PageEntry] => [name, pages[name]]);
  const entryOf = new Map<unknown, PageEntry>();
  const routeOf = ([name, entry]: [RouteName, PageEntry]) => {
    const Wrapper = entry.guards?.includes('signedIn') ? OfClient : Fragment;
    const route = createRoute({
      getParentRoute: () => (entry.inHome ? home : root),
      path: routes[name].template.replace(/:(\w+)/g, '$$$1'),
      beforeLoad: async (asked) => ({ handed: await enter(name, entry, asked as Entry) }),
      component: function RoutePage() {
        const { Page, params, extra, href } = (route.useRouteContext() as { handed: Handed }).handed;
        // Another address is another page, also where both are of one kind.
        return (
          <Wrapper key={href}>
            <KeptPlace navigation={navigation}>
              <Page params={params} extra={extra} />
            </KeptPlace>
          </Wrapper>
        );
      },
    });
    entryOf.set(route, entry);
    return route;
  };

  // Where shared controls are built and looked at.
  const gallery = () =>
    createRoute({
      getParentRoute: () => root,
      path: '/gallery',
      component: lazyRouteComponent(() => import('../gallery/ControlsPage'), 'ControlsPage'),
    });

  const routeTree = root.addChildren([
    ...(import.meta.env.DEV ? [gallery()] : []),
    home.addChildren(entries.filter(([, entry]) => entry.inHome).map(routeOf)),
    ...entries.filter(([, entry]) => !entry.inHome).map(routeOf),
  ]);

  const router = createRouter({
    routeTree,
    history: navigation.history,
    // Addresses are written and read by the route table; here they are plain texts.
    parseSearch: (search) => Object.fromEntries(new URLSearchParams(search)),
    stringifySearch: (search) => {
      const text = new URLSearchParams(search as Record<string, string>).toString();
      return text && `?${text}`;
    },
    notFoundMode: 'root',
    defaultErrorComponent: PageFailure,
    defaultNotFoundComponent: PageNotFound,
    // The page before stays until the next one is there; a frame of nothing is never shown.
    defaultPendingMs: 1000,
  });

  const entryAt = (location: ParsedLocation | undefined): PageEntry | undefined =>
    location && entryOf.get(router.getMatchedRoutes(location.pathname)[2]);
  router.startViewTransition = (update) => {
    const { state, latestLocation: next } = router;
    const before = state.resolvedLocation;
    const { motion } = navigation;
    const isSame = before?.pathname === next.pathname;
    return movePage(update, !isSame && pageMotion({ from: entryAt(before), to: entryAt(next), search: next.searchStr, motion }));
  };
  return router;
}

export type AppRouter = ReturnType<typeof buildAppRouter>;
