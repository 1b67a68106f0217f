import { drafts } from '../../design/form/drafts';

export type PasswordChangeFlow = 'password-reset' | 'password-change';

const name = 'sentCode';

interface SentCode {
  readonly contact: string;
  /** Timestamp in milliseconds. */
  readonly sentAt: number;
}

/**
 * When and where the last code was sent. Browsers often reload the page while the user looks up the code. Kept by flow and not by
 * page, because the page opens after the code was sent.
 */
export const sentCode = {
  keep: (flow: PasswordChangeFlow, contact: string): void => drafts.write(name, { contact, sentAt: Date.now() } satisfies SentCode, flow),
  read: (flow: PasswordChangeFlow): SentCode | undefined => drafts.read(name, flow) as SentCode | undefined,
};
