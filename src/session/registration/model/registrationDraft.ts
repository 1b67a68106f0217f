import { drafts } from '../../../design/form/drafts';
import type { Lead, RegistrationInput } from './registrationData';

interface Begun {
  readonly input: Omit<RegistrationInput, 'password'>;
  readonly lead: Lead | undefined;
}

const name = 'registration';
/** Not one of its pages: the registration goes on when one of them is opened again. */
const place = 'registration';

/**
 * A registration under way, without password and code. Browsers often reload the page while the user looks up the code, which
 * must still be accepted then.
 */
export const registrationDraft = {
  read: (): Begun | undefined => drafts.read(name, place) as Begun | undefined,
  write({ password: _, ...input }: RegistrationInput, lead: Lead | undefined): void {
    const { contacts, id, sentAt, wrongCodes } = lead ?? {};
    const isOpen = contacts && id !== undefined && sentAt !== undefined && !lead?.isOver;
    drafts.write(name, { input, lead: isOpen ? { contacts, id, sentAt, wrongCodes, isRestored: true } : undefined } satisfies Begun, place);
  },
  clear: (): void => drafts.clear(name, place),
};
