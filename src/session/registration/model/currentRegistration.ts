import type { Registration } from './registration';
import type { Lead } from './registrationData';
import { registrationDraft } from './registrationDraft';

/** The registration under way. Its code is loaded with its first page, not at the start of the app. */
export class CurrentRegistration {
  registration: Registration | undefined;

  get lead(): Lead | undefined {
    return this.registration ? this.registration.lead : registrationDraft.read()?.lead;
  }

  forget(): void {
    this.registration?.forget();
  }
}
