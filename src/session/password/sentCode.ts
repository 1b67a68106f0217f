import { drafts } from '../../design/form/drafts';
import { maxConfirmationAttempts } from '../model/maxConfirmationAttempts';

export type PasswordChangeFlow = 'password-reset' | 'password-change';

const name = 'sentCode';

interface SentCode {
  readonly contact: string;
  /** Timestamp in milliseconds. */
  readonly sentAt: number;
  readonly wrongCodes?: number;
}

/**
 * When and where the last code was sent. Browsers often reload the page while the user looks up the code. Kept by flow and not by
 * page, because the page opens after the code was sent.
 */
export const sentCode = {
  keep: (flow: PasswordChangeFlow, contact: string): void => drafts.write(name, { contact, sentAt: Date.now() } satisfies SentCode, flow),
  read: (flow: PasswordChangeFlow): SentCode | undefined => drafts.read(name, flow) as SentCode | undefined,
  countWrong(flow: PasswordChangeFlow): void {
    const sent = sentCode.read(flow);
    if (sent) drafts.write(name, { ...sent, wrongCodes: (sent.wrongCodes ?? 0) + 1 } satisfies SentCode, flow);
  },
  isUsedUp: (flow: PasswordChangeFlow): boolean => (sentCode.read(flow)?.wrongCodes ?? 0) >= maxConfirmationAttempts,
};
