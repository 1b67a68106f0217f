import { type FormControl, useForm } from '../../design/form/useForm';
import { normalizeName } from './model/nameRules';
import type { RegistrationInput } from './model/registrationData';
import { useFieldReports } from './useFieldReports';
import { useRegistration } from './useRegistration';
import { useRegistrationChecks } from './useRegistrationChecks';

export type NameForm = FormControl<Pick<RegistrationInput, 'firstName' | 'lastName'>>;

export function useNameForm(send: () => Promise<void>): NameForm {
  const registration = useRegistration();
  const { firstName: checkFirstName, lastName: checkLastName } = useRegistrationChecks();
  const { firstName, lastName } = registration.input;
  const form: NameForm = useForm({
    start: { firstName, lastName },
    onChange: (typed) => registration.keep(typed),
    checks: { firstName: checkFirstName, lastName: checkLastName },
    send: (typed) => {
      form.change({ firstName: normalizeName(typed.firstName), lastName: normalizeName(typed.lastName) });
      return send();
    },
  });
  return useFieldReports(form);
}
