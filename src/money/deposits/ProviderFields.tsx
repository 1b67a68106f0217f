import { SearchSelect } from '../../design/fields/SearchSelect';
import { TextField } from '../../design/fields/TextField';
import type { FieldBinding } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import type { PaymentProviderField } from './paymentServiceProvider';

interface Props {
  readonly fields: readonly PaymentProviderField[];
  readonly bind: (key: string) => FieldBinding<string>;
}

/** Additional fields of the payment service. */
export function ProviderFields({ fields, bind }: Props) {
  const { t, message } = useTexts();
  return fields.map(({ key, title, type, required, values }) => {
    const label = required ? message(title) : `${message(title)} ${t('optional_field_label')}`;
    return type === 'dropDownList' ? (
      <SearchSelect
        key={key}
        label={label}
        title={message(title)}
        none={required ? undefined : t('label_none')}
        options={values.map((option) => ({ value: option.key, title: message(option.value) }))}
        {...bind(key)}
      />
    ) : (
      <TextField key={key} label={label} isOptional={!required} autoCapitalize="words" enterKeyHint="next" {...bind(key)} />
    );
  });
}
