import { routes } from '../../core/routing/routes';
import { drafts } from '../../design/form/drafts';
import type { PasswordChangeFlow } from './newPasswordHolder';

const pageOf = (flow: PasswordChangeFlow): string => routes.newPassword.location({ passwordChangeFlow: flow });

/** The contact that a code was sent to. Browsers often reload the page while the user looks up the code. */
export const sentCode = {
  keep: (flow: PasswordChangeFlow, contact: string): void => drafts.write('sentCode', contact, pageOf(flow)),
  contact(flow: PasswordChangeFlow): string | undefined {
    const contact = drafts.read('sentCode', pageOf(flow));
    return typeof contact === 'string' ? contact : undefined;
  },
};
