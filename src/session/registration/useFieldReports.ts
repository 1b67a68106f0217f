import { useEffect, useRef } from 'react';
import { keysOf } from '../../core/keysOf';
import { useService } from '../../core/services';
import type { FormControl } from '../../design/form/useForm';
import { Analytics } from '../../platform/analytics/analytics';
import type { RegistrationInput } from './model/registrationData';

const names: ReadonlyMap<string, string> = new Map(
  Object.entries({
    residenceIso: 'countryOfResidence',
    phone: 'phone',
    email: 'email',
    referralCode: 'referralCode',
    firstName: 'firstName',
    lastName: 'lastName',
    password: 'password',
  } satisfies { readonly [Name in keyof RegistrationInput]?: string }),
);

/** Adds analytics events to the fields of a form. They never contain the input. */
export function useFieldReports<Values extends object>(form: FormControl<Values>): FormControl<Values> {
  const analytics = useService(Analytics);
  const isSentOff = useRef(false);
  const reported = useRef(new Map<string, string>());
  const report = (name: string, status: 'started' | 'completed' | 'error', message?: string): void => {
    const field = names.get(name);
    if (field) analytics.logEvent('process_fields', { input_field: field, status, error_message: message });
  };

  useEffect(() => {
    for (const name of keysOf(form.values)) {
      const error = form.field(name).error ?? '';
      if (error && (isSentOff.current || error !== reported.current.get(name))) report(name, 'error', error);
      else if (isSentOff.current) report(name, 'completed');
      reported.current.set(name, error);
    }
    isSentOff.current = false;
  });

  return {
    ...form,
    submit: (event) => {
      isSentOff.current = !form.isBusy;
      return form.submit(event);
    },
    field: (name) => {
      const field = form.field(name);
      return {
        ...field,
        onFocus: () => {
          field.onFocus();
          report(name, 'started');
        },
        onBlur: () => {
          field.onBlur();
          report(name, 'completed');
        },
      };
    },
  };
}
