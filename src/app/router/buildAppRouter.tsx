import { createRootRoute, createRoute, createRouter, lazyRouteComponent, Outlet, type ParsedLocation } from '@tanstack/react-router';
import { Fragment } from 'react';
import { fetchCode } from '../../core/async/fetchCode';
import { keysOf } from '../../core/keysOf';
import { onPageChange, routeAt } from '../../core/routing/routerInternals';
import { type RouteName, routes } from '../../core/routing/routes';
import { guardSecondTap } from '../../design/layers/guardSecondTap';
import { PageFailure, PageNotFound } from '../error/PageFailure';
import { KeptPlace } from '../navigation/KeptPlace';
import { type EnteredPage, type EntryParts, enterPage } from './enterPage';
import { OfUser } from './OfUser';
import { movePage, pageMotion } from './pageMotion';
import { type PageEntry, pages } from './pages';

/** Creates the route tree from the table of pages. */
function buildRoutes(parts: EntryParts) {
  const root = createRootRoute({ component: Outlet });
  const home = createRoute({
    getParentRoute: () => root,
    id: 'home',
    beforeLoad: async () => ({ Frame: (await fetchCode(() => import('../home/HomeFrame'))).HomeFrame }),
    component: function Home() {
      const { Frame } = home.useRouteContext();
      return (
        <OfUser>
          <Frame />
        </OfUser>
      );
    },
  });

  const entryOf = new Map<unknown, PageEntry>();
  const routeOf = ([name, entry]: [RouteName, PageEntry]) => {
    const Wrapper = entry.guards?.includes('signedIn') ? OfUser : Fragment;
    const route = createRoute({
      getParentRoute: () => (entry.inHome ? home : root),
      path: routes[name].template.replace(/:(\w+)/g, '$$$1'),
      beforeLoad: async (asked) => ({ entered: await enterPage(parts, name, entry, asked as Parameters<typeof enterPage>[3]) }),
      component: function RoutePage() {
        const { Page, Frame, params, extra, href } = (route.useRouteContext() as { entered: EnteredPage }).entered;
        const page = (
          <KeptPlace navigation={parts.navigation} href={href}>
            <Page params={params} extra={extra} />
          </KeptPlace>
        );
        // Keyed by address: the same page with other parameters starts with a fresh state. `AddressedAccount` decides about accounts.
        return (
          <Wrapper key={`${parts.navigation.renewals} ${entry.ofAccount ? href.replace(/^\/[^/]+/, '') : href}`}>
            {Frame ? <Frame accountId={String(params.accountId)}>{page}</Frame> : page}
          </Wrapper>
        );
      },
    });
    entryOf.set(route, entry);
    return route;
  };

  const gallery = () =>
    createRoute({
      getParentRoute: () => root,
      path: '/gallery',
      component: lazyRouteComponent(() => import('../gallery/ControlsPage'), 'ControlsPage'),
    });

  const entries = keysOf(pages).map((name): [RouteName, PageEntry] => [name, pages[name]]);
  const routeTree = root.addChildren([
    ...(import.meta.env.DEV ? [gallery()] : []),
    home.addChildren(entries.filter(([, entry]) => entry.inHome).map(routeOf)),
    ...entries.filter(([, entry]) => !entry.inHome).map(routeOf),
  ]);
  return { routeTree, entryOf };
}

export function buildAppRouter(parts: EntryParts) {
  const { navigation } = parts;
  const { routeTree, entryOf } = buildRoutes(parts);
  const router = createRouter({
    routeTree,
    history: navigation.history,
    // `routes` reads and writes the parameters; the router only sees plain strings.
    parseSearch: (search) => Object.fromEntries(new URLSearchParams(search)),
    stringifySearch: (search) => {
      const text = new URLSearchParams(search as Record<string, string>).toString();
      return text && `?${text}`;
    },
    notFoundMode: 'root',
    defaultErrorComponent: PageFailure,
    defaultNotFoundComponent: PageNotFound,
    // The previous page stays until the next one is ready, so that no empty frame flashes up.
    defaultPendingMs: 1000,
  });

  const entryAt = (location: ParsedLocation | undefined): PageEntry | undefined =>
    location && entryOf.get(routeAt(router, location.pathname));
  onPageChange(router, async (update) => {
    const { state, latestLocation: next } = router;
    const before = state.resolvedLocation;
    const { motion } = navigation;
    const isSame = before?.pathname === next.pathname;
    await movePage(update, !isSame && pageMotion({ from: entryAt(before), to: entryAt(next), search: next.searchStr, motion }));
    if (!isSame) guardSecondTap();
  });
  return router;
}

export type AppRouter = ReturnType<typeof buildAppRouter>;
