import type { AnyRoute, AnyRouter } from '@tanstack/react-router';

// Internals of the router, which have no public interface. Its version is pinned in `package.json`, and the test beside this
// file fails when an update changes one of them.

/** Index of an entry in the browser's history, stored in its state. */
export const historyIndex = (state: unknown): number | undefined => (state as { __TSR_index?: number } | null)?.__TSR_index;

/** Identifies an entry in the browser's history. A page that is opened again has a new one, also in its own place. */
export const entryKey = (state: unknown): string | undefined => (state as { __TSR_key?: string } | null)?.__TSR_key;

/** The browser's own methods. Those of `window.history` are patched by the router and open a page. */
export const silentHistory = {
  push: (state: unknown): void => History.prototype.pushState.call(history, state, ''),
  replace: (state: unknown, location?: string): void => History.prototype.replaceState.call(history, state, '', location),
};

export const routeAt = (router: Pick<AnyRouter, 'getMatchedRoutes'>, pathname: string): AnyRoute | undefined =>
  router.getMatchedRoutes(pathname)[2];

/** `change` controls how the next page appears. It has to call `update`, which renders the page. */
export function onPageChange(router: Pick<AnyRouter, 'startViewTransition'>, change: (update: () => Promise<void>) => Promise<void>): void {
  router.startViewTransition = change;
}
