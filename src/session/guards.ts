import { routes } from '../core/routing/routes';
import type { Permit } from './model/accessLock';
import type { SessionFacts } from './model/authService';
import type { Lead } from './registration/model/registration';

/** Each rule names the page to open instead, or nothing when the page may open. Asked once the session is `ready`. */
type Instead = string | undefined;

const lockPage = ({ hasCode }: SessionFacts): string => (hasCode ? routes.accessCode.location() : routes.accessCodeSetup.location());

/** For pages that need an open app. */
export function signedInGuard(facts: SessionFacts): Instead {
  if (facts.status === 'authorized') return undefined;
  return facts.status === 'locked' ? lockPage(facts) : routes.start.location();
}

/** For the start page, sign-in, registration and a forgotten password. */
export function signedOutGuard(facts: SessionFacts): Instead {
  if (facts.status === 'authorized') return routes.preload.location();
  return facts.status === 'locked' ? lockPage(facts) : undefined;
}

export function accessCodeGuard(facts: SessionFacts): Instead {
  if (facts.status === 'authorized') return routes.preload.location();
  return facts.status === 'locked' && facts.hasCode ? undefined : signedInGuard(facts);
}

/** A code is set without the old one only by whoever just signed in with the password. */
export function accessCodeSetupGuard(
  facts: SessionFacts,
  { behavior, requestedBiometricsSetEnable }: { behavior: 'standard' | Permit; requestedBiometricsSetEnable?: boolean | undefined },
): Instead {
  if (behavior === 'standard') {
    if (facts.status === 'authorized') return routes.preload.location();
    return facts.status === 'locked' && (!facts.hasCode || facts.isUnlocked) ? undefined : signedInGuard(facts);
  }
  if (facts.status !== 'authorized') return signedInGuard(facts);
  return facts.permit === behavior ? undefined : routes.accessCodeConfirmation.location({ behavior, requestedBiometricsSetEnable });
}

/** A forgotten password is reset by whoever is signed out, a known one changed by its owner. */
export function newPasswordGuard(facts: SessionFacts, flow: 'password-reset' | 'password-change'): Instead {
  return flow === 'password-change' ? signedInGuard(facts) : signedOutGuard(facts);
}

/** Each step of becoming a client builds on the one before. A reload forgets them: it begins anew. */
export function registrationGuard(lead: Lead | undefined, needed: 'code' | 'isNamed' | undefined): Instead {
  return lead && (needed === undefined || lead[needed]) ? undefined : routes.registration.location();
}
