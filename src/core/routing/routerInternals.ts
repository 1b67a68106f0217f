import type { AnyRoute, AnyRouter } from '@tanstack/react-router';

// The parts of the router that the app uses without a public interface. Its version is pinned in `package.json`, and
// the test beside this file fails when an update changes one of them.

/** Position of an entry in the browser's history, as the router notes it in the entry's state. */
export const historyIndex = (state: unknown): number | undefined => (state as { __TSR_index?: number } | null)?.__TSR_index;

/** The browser's own methods. The router replaces those of `window.history`, to open a page after each call. */
export const silentHistory = {
  push: (state: unknown): void => History.prototype.pushState.call(history, state, ''),
  replace: (state: unknown, location?: string): void => History.prototype.replaceState.call(history, state, '', location),
};

export const routeAt = (router: Pick<AnyRouter, 'getMatchedRoutes'>, pathname: string): AnyRoute | undefined =>
  router.getMatchedRoutes(pathname)[2];

/** Lets `change` decide how the next page comes into view; it has to call `update`, which puts the page there. */
export function onPageChange(router: Pick<AnyRouter, 'startViewTransition'>, change: (update: () => Promise<void>) => Promise<void>): void {
  router.startViewTransition = change;
}
