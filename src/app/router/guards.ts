import { noAccount, routes } from '../../core/routing/routes';
import {
  accessCodeGuard,
  accessCodeSetupGuard,
  newPasswordGuard,
  registrationGuard,
  signedInGuard,
  signedOutGuard,
} from '../../session/guards';
import type { SessionFacts } from '../../session/model/authService';
import type { Lead } from '../../session/registration/model/registration';

/** What guards decide by. */
export interface GuardFacts {
  readonly session: SessionFacts;
  readonly isTradingDisabled: boolean;
  /** Whether the older sign-up on one page is wanted. */
  readonly isLegacyRegistration: () => boolean;
  /** How far somebody has come with becoming a client. */
  readonly lead: Lead | undefined;
  readonly hasUpdate: boolean;
  /** The location of the update page, at most once a run. */
  readonly takeUpdate: (from: string) => string | undefined;
}

interface Asked {
  readonly location: string;
  readonly params: Readonly<Record<string, unknown>>;
}

type Guard = (facts: GuardFacts, asked: Asked) => string | undefined;

type SetupParams = Parameters<typeof accessCodeSetupGuard>[1];
type PasswordFlow = Parameters<typeof newPasswordGuard>[1];

const guards = {
  account: (_, { params }) => (params.accountId === noAccount ? routes.tradingAccounts.location() : undefined),
  update: ({ takeUpdate }, { location }) => takeUpdate(location),
  signedIn: ({ session }) => signedInGuard(session),
  signedOut: ({ session }) => signedOutGuard(session),
  accessCode: ({ session }) => accessCodeGuard(session),
  accessCodeSetup: ({ session }, { params }) => accessCodeSetupGuard(session, params as unknown as SetupParams),
  newPassword: ({ session }, { params }) => newPasswordGuard(session, params.passwordChangeFlow as PasswordFlow),
  registrationFlow: ({ isLegacyRegistration }) => (isLegacyRegistration() ? routes.legacyRegistration.location() : undefined),
  codeSent: ({ lead }) => registrationGuard(lead, undefined),
  codeAccepted: ({ lead }) => registrationGuard(lead, 'code'),
  nameGiven: ({ lead }) => registrationGuard(lead, 'isNamed'),
  newerVersion: ({ hasUpdate }) => (hasUpdate ? undefined : routes.preload.location()),
  /** The month picker opens over a history: by its address alone there is nothing to pick for. */
  ofHistory: () => routes.tradingAccounts.location(),
  tradeDisabled: ({ isTradingDisabled }) => (isTradingDisabled ? routes.tradeDisabled.location() : undefined),
  tradeEnabled: ({ isTradingDisabled }) => (isTradingDisabled ? undefined : routes.preload.location()),
} satisfies Record<string, Guard>;

export type GuardName = keyof typeof guards;

/** The location to open instead of the one asked for; the first guard that names one decides. */
export function runGuards(names: readonly GuardName[], facts: GuardFacts, asked: Asked): string | undefined {
  for (const name of names) {
    const guard: Guard = guards[name];
    const instead = guard(facts, asked);
    if (instead !== undefined) return instead;
  }
  return undefined;
}
