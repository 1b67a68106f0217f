import { useEffect, useEffectEvent, useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useDraft } from '../../design/form/useDraft';
import type { ContactValues } from './contactForm';

interface ContactDraft {
  /** The last input, after a reload or on the way back. A page that was just opened starts with what it was given. */
  readonly kept: ContactValues | undefined;
  readonly keep: (values: ContactValues) => void;
  readonly clear: () => void;
}

export function useContactDraft(): ContactDraft {
  const { isOpened } = useService(NavigationKey);
  // Another link may bring another contact.
  const { read, write, clear } = useDraft<ContactValues>(`contact${location.search}`);
  const [kept] = useState(() => (isOpened ? undefined : read()));
  return { kept, keep: ({ provider, phone, countryIso, email }) => write({ provider, phone, countryIso, email }), clear };
}

/** Keeps the contact from the start: the previous page may have filled it in. Without a draft nothing is stored. */
export function useKeptContact(draft: ContactDraft | undefined, values: ContactValues): void {
  const save = useEffectEvent((latest: ContactValues) => draft?.keep(latest));
  useEffect(() => save(values), [values]);
}
