import { routes } from '../core/routing/routes';
import type { Permit } from './model/accessLock';
import type { SessionFacts } from './model/authService';
import type { Lead } from './registration/model/registrationData';

/** Each guard returns the page to open instead, or undefined if the page may open. The session has to be `ready`. */
type Instead = string | undefined;

const lockPage = ({ hasCode }: SessionFacts): string => (hasCode ? routes.accessCode.location() : routes.accessCodeSetup.location());

/** For pages that need an unlocked app. */
export function signedInGuard(facts: SessionFacts): Instead {
  if (facts.status === 'authorized') return undefined;
  return facts.status === 'locked' ? lockPage(facts) : routes.start.location();
}

/** For pages that need a signed-out user. */
export function signedOutGuard(facts: SessionFacts): Instead {
  if (facts.status === 'authorized') return routes.preload.location();
  return facts.status === 'locked' ? lockPage(facts) : undefined;
}

export function accessCodeGuard(facts: SessionFacts): Instead {
  if (facts.status === 'authorized') return routes.preload.location();
  return facts.status === 'locked' && facts.hasCode ? undefined : signedInGuard(facts);
}

/** Without the current code, only a user who has just signed in with their password may set one. */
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

/** A forgotten password is reset while signed out, a known one is changed by its owner. */
export function newPasswordGuard(facts: SessionFacts, flow: 'password-reset' | 'password-change'): Instead {
  return flow === 'password-change' ? signedInGuard(facts) : signedOutGuard(facts);
}

/** Each step needs the previous one. After a reload the code has to be typed again. */
export function registrationGuard(lead: Lead | undefined, needed: 'code' | 'isNamed' | undefined): Instead {
  if (lead && (needed === undefined || lead[needed])) return undefined;
  return lead?.isRestored && !lead.code ? routes.registrationCode.location() : routes.registration.location();
}
