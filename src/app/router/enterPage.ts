import { type ParsedLocation, redirect } from '@tanstack/react-router';
import { fetchCode } from '../../core/async/fetchCode';
import { type RouteName, routes } from '../../core/routing/routes';
import type { AppNavigation } from '../navigation/appNavigation';
import type { PendingLink } from '../navigation/pendingLink';
import { type GuardFacts, type GuardName, runGuards } from './guards';
import type { PageEntry } from './pages';

export interface EntryParts {
  readonly navigation: AppNavigation;
  readonly pendingLink: PendingLink;
  /** Resolves when everything that these guards decide by is known. */
  readonly facts: (guards: readonly GuardName[]) => Promise<GuardFacts>;
}

type Params = Readonly<Record<string, unknown>>;

/** A page that may open, with what it is given. */
export interface EnteredPage {
  readonly Page: Awaited<ReturnType<PageEntry['load']>>;
  readonly params: Params;
  /** What the previous page handed over. */
  readonly extra: unknown;
  readonly href: string;
}

interface Entry {
  readonly location: ParsedLocation;
  readonly params: Readonly<Record<string, string>>;
}

function readParams(name: RouteName, { location, params }: Entry): { readonly params: Params; readonly fault?: unknown } {
  try {
    return { params: routes[name].read(params, new URLSearchParams(location.searchStr)) };
  } catch (fault) {
    return { params, fault };
  }
}

/** Runs a page's guards and loads its code. Throws a redirect where another page has to open instead. */
export async function enterPage(
  { navigation, pendingLink, facts }: EntryParts,
  name: RouteName,
  { load, guards = [], alone }: PageEntry,
  entry: Entry,
): Promise<EnteredPage> {
  const { location } = entry;
  const { params, fault } = readParams(name, entry);
  if (guards.length > 0) {
    const known = await facts(guards);
    const instead = runGuards(guards, known, { location: location.href, params });
    if (instead !== undefined && instead !== location.href) {
      const isTooEarly = guards.includes('signedIn') && known.session.status !== 'authorized';
      // Going back after a sign-out may hit a page of the previous user: it is remembered only while an access code is set.
      const isOwn = !navigation.isReturn || known.session.hasCode;
      if (isTooEarly && !fault && isOwn) pendingLink.keep(location.href);
      throw redirect({ href: instead, replace: true });
    }
  }
  // After the guards: an unreadable address is reported only to a user who may open the page.
  if (fault) throw fault;
  const extra = navigation.handover(location.state);
  const elsewhere = extra === undefined ? alone?.(params) : undefined;
  if (elsewhere !== undefined) throw redirect({ href: elsewhere, replace: true });
  return { Page: await fetchCode(load), params, extra, href: location.href };
}
