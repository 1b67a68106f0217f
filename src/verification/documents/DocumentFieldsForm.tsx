import type { ReactNode } from 'react';
import { Checkbox } from '../../design/fields/Checkbox';
import { CountryField } from '../../design/fields/CountryField';
import { DateField } from '../../design/fields/DateField';
import { TextField } from '../../design/fields/TextField';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { type FieldBinding, useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import type { Country } from '../../platform/countries/country';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import styles from './DocumentFieldsForm.module.css';
import { type DocumentFieldDescriptor, type DocumentFieldValues, documentFieldError, noExpiryDate } from './documentFields';
import type { DocumentPictureSlot, DocumentTypeSettings } from './documents';
import { UploadedPicture } from './UploadedPicture';

interface Props {
  readonly frame: { readonly title: string; readonly onBack: () => void; readonly screenName: string };
  readonly heading: string;
  readonly document: DocumentTypeSettings;
  readonly fields: readonly DocumentFieldDescriptor[];
  /** Local date, as `2030-05-17`. */
  readonly today: string;
  readonly countries: readonly Country[];
  readonly loadPicture: (fileId: string) => Promise<Blob>;
  readonly onOpenPicture: (slot: DocumentPictureSlot) => unknown;
  readonly onChange: (values: DocumentFieldValues) => unknown;
  readonly onConfirm: () => Promise<void>;
  /** Below the button. */
  readonly later: ReactNode;
}

/** Form for the data on a document. */
export function DocumentFieldsForm(props: Props) {
  const { frame, heading, document, fields, today, countries, loadPicture, onOpenPicture, onChange, onConfirm, later } = props;
  const { t, message } = useTexts();
  const [slot] = document.pictures;
  const form = useForm<DocumentFieldValues>({
    start: Object.fromEntries(fields.map(({ key }) => [key, document.fieldValues[key] ?? ''])),
    onChange: (_, typed) => onChange(typed),
    draft: {
      name: `document-${document.id}-${fields[0]?.key}`,
      fields: fields.flatMap(({ key, isBankAccount }) => (isBankAccount ? [] : [key])),
    },
    checks: Object.fromEntries(
      fields.map(({ key, kind }) => [
        key,
        (value: string) => {
          const error = documentFieldError(kind, value, today);
          return error && t(error);
        },
      ]),
    ),
    send: onConfirm,
  });

  const field = ({ key, label, kind, autoComplete, isCode }: DocumentFieldDescriptor): ReactNode => {
    const binding = form.field(key);
    if (kind === 'date') return <ExpiryField key={key} label={t(label)} binding={binding} today={today} />;
    if (kind === 'string') {
      const autoCapitalize = isCode ? 'characters' : 'words';
      return <TextField key={key} label={t(label)} enterKeyHint="next" {...{ autoComplete, autoCapitalize, ...binding }} />;
    }
    return (
      <CountryField
        key={key}
        label={t(label)}
        title={t('country_selection_title')}
        countries={countries}
        value={countries.find(({ name }) => name === binding.value)}
        onChange={({ name }) => binding.onChange(name)}
        error={binding.error}
      />
    );
  };

  return (
    <Form isPage form={form}>
      <SupportScreen
        {...frame}
        footer={
          <>
            <SubmitButton isBusy={form.isBusy}>{t('pageHomeConfirm')}</SubmitButton>
            {later}
          </>
        }
      >
        <div className={styles.head}>
          <h2 className={styles.heading}>{heading}</h2>
          {slot && (
            <button type="button" className={styles.picture} aria-label={message(document.title)} onClick={() => onOpenPicture(slot)}>
              <UploadedPicture slot={slot} load={loadPicture} />
            </button>
          )}
        </div>
        <fieldset className={styles.fields} disabled={form.isBusy}>
          {fields.map(field)}
        </fieldset>
      </SupportScreen>
    </Form>
  );
}

interface ExpiryProps {
  readonly label: string;
  readonly binding: FieldBinding<string>;
  readonly today: string;
}

function ExpiryField({ label, binding, today }: ExpiryProps) {
  const { t } = useTexts();
  const isNever = binding.value === noExpiryDate;
  return (
    <div>
      <DateField
        label={label}
        placeholder={t('verification_doc_field_expiry_date_hint')}
        min={today}
        max="9999-01-01"
        {...binding}
        value={isNever ? '' : binding.value}
        isDisabled={isNever}
      />
      <Checkbox
        label={t('verification_doc_fields_page_doc_does_not_expire')}
        value={isNever}
        onChange={(isTicked) => binding.onChange(isTicked ? noExpiryDate : '')}
      />
    </div>
  );
}
