import { TextField } from '../../design/fields/TextField';
import { useTexts } from '../../l10n/useTexts';
import type { NameForm } from './useNameForm';

export function NameFields({ field }: Pick<NameForm, 'field'>) {
  const { t } = useTexts();
  return (
    <>
      <TextField
        label={t('registration_firstname_label')}
        autoComplete="given-name"
        autoCapitalize="words"
        enterKeyHint="next"
        hasAutoFocus
        {...field('firstName')}
      />
      <TextField
        label={t('registration_lastname_label')}
        autoComplete="family-name"
        autoCapitalize="words"
        enterKeyHint="done"
        {...field('lastName')}
      />
    </>
  );
}
