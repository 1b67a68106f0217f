import { type ParsedLocation, redirect } from '@tanstack/react-router';
import type { ComponentType, ReactNode } from 'react';
import { fetchCode } from '../../core/async/fetchCode';
import { type RouteName, routes } from '../../core/routing/routes';
import type { AppNavigation } from '../navigation/appNavigation';
import type { PendingLink } from '../navigation/pendingLink';
import { type GuardFacts, type GuardName, runGuards } from './guards';
import type { PageEntry } from './pages';

export interface EntryParts {
  readonly navigation: AppNavigation;
  readonly pendingLink: PendingLink;
  /** Resolves when everything is known that these guards need. */
  readonly facts: (guards: readonly GuardName[]) => Promise<GuardFacts>;
}

type Params = Readonly<Record<string, unknown>>;

/** A page that may open, with its parameters. */
export interface EnteredPage {
  readonly Page: Awaited<ReturnType<PageEntry['load']>>;
  /** For pages that need an account or the user's record. */
  readonly Frame: ComponentType<{ readonly accountId: string; readonly children: ReactNode }> | undefined;
  readonly params: Params;
  /** Object passed by the previous page. */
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

export const loadAccountFrame = () => import('../../accounts/addressed/AddressedAccount').then((module) => module.AddressedAccount);
const loadUserFrame = () => import('./KnownUser').then((module) => module.KnownUser);

/** Runs the guards of a page and loads its code. Throws a redirect if another page has to open. */
export async function enterPage(
  { navigation, pendingLink, facts }: EntryParts,
  name: RouteName,
  { load, failureText, guards = [], alone, ofAccount, ofUser }: PageEntry,
  entry: Entry,
): Promise<EnteredPage> {
  const { location } = entry;
  const { params, fault } = readParams(name, entry);
  const extra = navigation.handover(location.state);
  const home = routes.preload.location();
  if (navigation.isForeign && location.href !== home) throw redirect({ href: home, replace: true });
  if (guards.length > 0) {
    const known = await facts(guards);
    const needsUser = guards.includes('signedIn') || params.passwordChangeFlow === 'password-change';
    // The start may be slow or have failed, and the user has gone back.
    const isTooEarly = needsUser && (known.session.status !== 'authorized' || !pendingLink.isStartOver);
    const instead = runGuards(guards, known, { location: location.href, params, extra }) ?? (isTooEarly ? home : undefined);
    if (instead !== undefined && instead !== location.href) {
      // After a sign-out, going back may hit a page of the previous user. It is only remembered while an access code is set.
      const isOwn = !navigation.isReturn || known.session.hasCode;
      if (isTooEarly && !fault && isOwn) pendingLink.keep(location.href);
      // The access code may be asked for on the way back to any page, which then opens after it.
      if (!isTooEarly) navigation.giveWay(instead);
      throw redirect({ href: instead, replace: true });
    }
  }
  // After the guards, so that only users who may open the page get the error.
  if (fault) throw fault;
  const elsewhere = extra === undefined ? alone?.(params) : undefined;
  if (elsewhere !== undefined) throw redirect({ href: elsewhere, replace: true });
  const needsRecord = typeof ofUser === 'function' ? ofUser(params) : ofUser;
  const loadFrame = ofAccount ? loadAccountFrame : needsRecord ? loadUserFrame : undefined;
  const [Page, Frame] = await Promise.all([
    fetchCode(load, failureText?.(params)),
    loadFrame && fetchCode<EnteredPage['Frame']>(loadFrame),
  ]);
  return { Page, Frame, params, extra, href: location.href };
}
