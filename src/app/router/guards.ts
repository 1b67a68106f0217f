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
import type { Lead } from '../../session/registration/model/registrationData';

/** What guards decide by. */
export interface GuardFacts {
  readonly session: SessionFacts;
  readonly isTradingDisabled: boolean;
  /** Whether the older registration is enabled. */
  readonly isLegacyRegistration: () => boolean;
  /** Progress of the registration. */
  readonly lead: Lead | undefined;
  readonly hasUpdate: boolean;
  /** Location of the update page, at most once per run. */
  readonly takeUpdate: (from: string) => string | undefined;
  /** Whether an address belongs to the broker. */
  readonly isOwnSite: (address: string) => boolean;
}

interface Asked {
  readonly location: string;
  readonly params: Readonly<Record<string, unknown>>;
  /** Object passed by the previous page; none if the page was opened by its address. */
  readonly extra?: unknown;
}

type Guard = (facts: GuardFacts, asked: Asked) => string | undefined;

type SetupParams = Parameters<typeof accessCodeSetupGuard>[1];
type PasswordFlow = Parameters<typeof newPasswordGuard>[1];

const guards = {
  account: (_, { params }) => (params.accountId === noAccount ? routes.tradingAccounts.location() : undefined),
  update: ({ takeUpdate }, { location }) => takeUpdate(location),
  signedIn({ session }, { location }) {
    const instead = signedInGuard(session);
    // Such links invite new users.
    const isInvited = new URLSearchParams(location.split('?')[1]).has('open-way');
    return isInvited && instead === routes.start.location() ? routes.registration.location() : instead;
  },
  signedOut: ({ session }) => signedOutGuard(session),
  accessCode: ({ session }) => accessCodeGuard(session),
  accessCodeSetup: ({ session }, { params }) => accessCodeSetupGuard(session, params as unknown as SetupParams),
  newPassword: ({ session }, { params }) => newPasswordGuard(session, params.passwordChangeFlow as PasswordFlow),
  registrationFlow: ({ isLegacyRegistration }) => (isLegacyRegistration() ? routes.legacyRegistration.location() : undefined),
  codeSent: ({ lead }) => registrationGuard(lead, undefined),
  codeAccepted: ({ lead }) => registrationGuard(lead, 'code'),
  nameGiven: ({ lead }) => registrationGuard(lead, 'isNamed'),
  newerVersion: ({ hasUpdate }) => (hasUpdate ? undefined : routes.preload.location()),
  /** Links must not show foreign pages inside the app, where they could ask for the access code. */
  ownSite: ({ isOwnSite }, { params, extra }) =>
    extra === undefined && !isOwnSite(String(params.initialUrl)) ? routes.preload.location() : undefined,
  /** The month picker only makes sense above a history, not from its address alone. */
  ofHistory: () => routes.tradingAccounts.location(),
  tradeDisabled: ({ isTradingDisabled }) => (isTradingDisabled ? routes.tradeDisabled.location() : undefined),
  tradeEnabled: ({ isTradingDisabled }) => (isTradingDisabled ? undefined : routes.preload.location()),
} satisfies Record<string, Guard>;

export type GuardName = keyof typeof guards;

/** Returns the page to open instead. The first guard with a result wins. */
export function runGuards(names: readonly GuardName[], facts: GuardFacts, asked: Asked): string | undefined {
  for (const name of names) {
    const guard: Guard = guards[name];
    const instead = guard(facts, asked);
    if (instead !== undefined) return instead;
  }
  return undefined;
}
