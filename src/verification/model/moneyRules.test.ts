import { expect, it } from 'vitest';
import type { User } from '../../session/model/user';
import { depositNotice, depositObstacle, refusedDepositNotice, transferNotice, withdrawalNotice } from './moneyRules';

const user = (statusNumber: User['statusNumber'], inspectionType: User['inspectionType'] = 'manual') => ({ statusNumber, inspectionType });
const payer = (statusNumber: User['statusNumber'], bankCardStatus: User['bankCardStatus'] = 'approved') => ({
  statusNumber,
  bankCardStatus,
});

it.each([
  ['nobody', undefined, 'CN', 'noUser', 'payment_system_no_psp_warning'],
  ['an approved user', user('approved'), 'CN', undefined, undefined],
  ['a user under review', user('processing', 'auto'), 'CN', undefined, undefined],
  ['a new user with documents to send', user('pending'), 'GB', 'manualUserNotVerified', undefined],
  ['one whose country is unknown', user('rejected'), undefined, 'manualUserNotVerified', undefined],
  ['one from a country with proof first', user('rejected'), 'CN', 'forcedDepositKycUserNotVerified', 'verify'],
  ['one with an identity check', user('pending', 'auto'), 'GB', 'autoUserNotVerified', 'verify'],
] as const)('a deposit by %s', (_, asking, country, obstacle, notice) => {
  const depositor = { user: asking, country, forced: ['CN'] };
  expect(depositObstacle(depositor)).toBe(obstacle);
  const given = depositNotice(depositor);
  expect(given?.step ? 'verify' : given?.text).toBe(notice);
});

it.each([
  ['restricted', 'pending', 'deposit_last_liveness_failed_message', undefined],
  ['account_not_verified', 'rejected', 'payment_system_unverified_chineese_user_warning', 'kyc'],
  ['account_not_verified', 'processing', 'payment_documents_in_review', undefined],
  ['account_not_verified', 'approved', 'payment_documents_in_review', undefined],
  ['account_not_verified', 'disabled', 'payment_system_no_psp_warning', undefined],
  ['account_not_verified', 'approved', 'payment_system_unverified_chineese_user_warning', 'payment', 'absent'],
  ['insufficient_funds', 'approved', 'payment_system_no_psp_warning', undefined],
  [undefined, 'pending', 'payment_system_no_psp_warning', 'kyc'],
] as const)('a deposit refused as %s to a user who is %s', (reason, status, text, flow, card?: User['bankCardStatus']) => {
  const notice = refusedDepositNotice(reason, payer(status, card));
  expect([notice.text, notice.step?.flow]).toEqual([text, flow]);
});

it.each([
  ['rejected', 'approved', 'payment_verification_verify_user_title', 'kyc'],
  ['approved', 'absent', 'payment_verification_required_title', 'payment'],
  ['approved', 'processing', 'payment_verification_pending_title', undefined],
  ['approved', 'approved', 'payment_verification_required_title', 'payment'],
  ['processing', 'rejected', 'payment_verification_rejected_title', 'payment'],
] as const)('a withdrawal by a user who is %s with a card that is %s', (statusNumber, bankCardStatus, title, flow) => {
  const notice = withdrawalNotice({ statusNumber, bankCardStatus });
  expect([notice.title, notice.step?.flow]).toEqual([title, flow]);
});

it('a transfer requires only the proof of identity', () => {
  expect([transferNotice(user('pending'))?.step?.flow, transferNotice(user('processing'))]).toEqual(['kyc', undefined]);
});
