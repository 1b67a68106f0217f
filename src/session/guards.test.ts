import { expect, it } from 'vitest';
import { accessCodeGuard, accessCodeSetupGuard, newPasswordGuard, registrationGuard, signedInGuard, signedOutGuard } from './guards';
import type { SessionFacts } from './model/authService';
import type { Lead } from './registration/model/registrationData';

const signedOut: SessionFacts = { status: 'signedOut', hasCode: false, isUnlocked: false, permit: undefined };
const justSignedIn: SessionFacts = { ...signedOut, status: 'locked' };
const codeJustSet: SessionFacts = { ...justSignedIn, hasCode: true, isUnlocked: true };
const returning: SessionFacts = { ...justSignedIn, hasCode: true };
const open: SessionFacts = { ...codeJustSet, status: 'authorized' };
const confirmed: SessionFacts = { ...open, permit: 'change-pin-code' };

const pages = {
  signedIn: signedInGuard,
  signedOut: signedOutGuard,
  accessCode: accessCodeGuard,
  setup: (facts: SessionFacts) => accessCodeSetupGuard(facts, { behavior: 'standard' }),
  change: (facts: SessionFacts) => accessCodeSetupGuard(facts, { behavior: 'change-pin-code' }),
  biometrics: (facts: SessionFacts) => accessCodeSetupGuard(facts, { behavior: 'set-biometrics', requestedBiometricsSetEnable: false }),
  reset: (facts: SessionFacts) => newPasswordGuard(facts, 'password-reset'),
  newPassword: (facts: SessionFacts) => newPasswordGuard(facts, 'password-change'),
};

const shown = undefined;
const confirmBiometrics = '/access-code-confirmation?behavior=set-biometrics&requested-biometrics-set-enable=false';

it.each<[string, SessionFacts, Record<keyof typeof pages, string | undefined>]>([
  [
    'nobody is signed in',
    signedOut,
    {
      signedIn: '/start',
      signedOut: shown,
      accessCode: '/start',
      setup: '/start',
      change: '/start',
      biometrics: '/start',
      reset: shown,
      newPassword: '/start',
    },
  ],
  [
    'the password was just typed',
    justSignedIn,
    {
      signedIn: '/access-code-setup',
      signedOut: '/access-code-setup',
      accessCode: '/access-code-setup',
      setup: shown,
      change: '/access-code-setup',
      biometrics: '/access-code-setup',
      reset: '/access-code-setup',
      newPassword: '/access-code-setup',
    },
  ],
  [
    'the first code was just set',
    codeJustSet,
    {
      signedIn: '/access-code',
      signedOut: '/access-code',
      accessCode: shown,
      setup: shown,
      change: '/access-code',
      biometrics: '/access-code',
      reset: '/access-code',
      newPassword: '/access-code',
    },
  ],
  [
    'a user comes back',
    returning,
    {
      signedIn: '/access-code',
      signedOut: '/access-code',
      accessCode: shown,
      setup: '/access-code',
      change: '/access-code',
      biometrics: '/access-code',
      reset: '/access-code',
      newPassword: '/access-code',
    },
  ],
  [
    'the app is open',
    open,
    {
      signedIn: shown,
      signedOut: '/',
      accessCode: '/',
      setup: '/',
      change: '/access-code-confirmation',
      biometrics: confirmBiometrics,
      reset: '/',
      newPassword: shown,
    },
  ],
  [
    'the code was confirmed for a change',
    confirmed,
    {
      signedIn: shown,
      signedOut: '/',
      accessCode: '/',
      setup: '/',
      change: shown,
      biometrics: confirmBiometrics,
      reset: '/',
      newPassword: shown,
    },
  ],
])('allows the right pages when %s', (_, facts, expected) => {
  expect(Object.fromEntries(Object.entries(pages).map(([page, guard]) => [page, guard(facts)]))).toEqual(expected);
});

const lead = { id: 'lead-1', sentAt: 0, contacts: {} as Lead['contacts'] };

it.each<[string, Lead | undefined, readonly (string | undefined)[]]>([
  ['nothing is known', undefined, ['/registration', '/registration', '/registration']],
  ['a code was sent', lead, [shown, '/registration', '/registration']],
  ['the page was reloaded', { ...lead, isRestored: true }, [shown, '/registration/verification-code', '/registration/verification-code']],
  ['the code was right', { ...lead, code: '123456' }, [shown, shown, '/registration']],
  ['the name is given', { ...lead, code: '123456', isNamed: true }, [shown, shown, shown]],
])('when %s, allows the registration steps up to there', (_, known, instead) => {
  expect([undefined, 'code' as const, 'isNamed' as const].map((needed) => registrationGuard(known, needed))).toEqual(instead);
});
