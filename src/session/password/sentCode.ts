import { drafts } from '../../design/form/drafts';
import type { PasswordChangeFlow } from './newPasswordHolder';

const name = 'sentCode';

/**
 * The contact that a code was sent to. Browsers often reload the page while the user looks up the code. Kept by flow and not by
 * page, because the page opens after the code was sent.
 */
export const sentCode = {
  keep: (flow: PasswordChangeFlow, contact: string): void => drafts.write(name, contact, flow),
  contact(flow: PasswordChangeFlow): string | undefined {
    const contact = drafts.read(name, flow);
    return typeof contact === 'string' ? contact : undefined;
  },
};
