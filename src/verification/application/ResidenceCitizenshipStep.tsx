import { type ReactNode, useState } from 'react';
import { CountryField } from '../../design/fields/CountryField';
import { Form } from '../../design/form/Form';
import { SubmitButton } from '../../design/form/SubmitButton';
import { useForm } from '../../design/form/useForm';
import { useTexts } from '../../l10n/useTexts';
import type { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { TermsText } from '../../platform/TermsText';
import styles from './ResidenceCitizenshipStep.module.css';
import type { SignedCountries } from './signApplication';

interface Props {
  readonly frame: { readonly title: string; readonly onBack: () => unknown; readonly screenName: string };
  readonly steps: ReactNode;
  readonly later: ReactNode;
  readonly countries: SignedCountries;
  readonly isSigned: boolean;
  readonly list: Pick<Countries, 'list' | 'byId' | 'isProhibited'>;
  /** Called on every press, even if fields are missing. */
  readonly onSubmit: () => unknown;
  readonly onConfirm: (countries: SignedCountries) => Promise<void>;
}

/** Confirms the countries of residence and citizenship, both prefilled. */
export function ResidenceCitizenshipStep({ frame, steps, later, countries, isSigned, list, ...on }: Props) {
  const { t } = useTexts();
  const check = (id: number) => (isSigned || list.byId(id) ? undefined : t('label_required'));
  const form = useForm<SignedCountries>({
    start: countries,
    checks: { countryOfResidenceId: check, countryOfCitizenshipId: check },
    send: on.onConfirm,
    ...(!isSigned && { draft: { name: 'countries', fields: ['countryOfResidenceId', 'countryOfCitizenshipId'] } }),
  });
  const field = (name: keyof SignedCountries) => ({
    value: list.byId(form.values[name]),
    onChange: ({ id }: { readonly id: number }) => form.change({ [name]: id }),
    error: form.field(name).error,
    isDisabled: isSigned,
    isBlockedNoted: true,
  });
  /** Confirmed earlier. The page does not change while it is submitting. */
  const [isSet, setSet] = useState(isSigned);
  if (isSet !== isSigned && !form.isBusy) setSet(isSigned);
  const confirm = (
    <>
      <p className={styles.terms}>
        <TermsText text={t('apptype_realaccount_accept')} />
      </p>
      <SubmitButton isBusy={form.isBusy} onPress={on.onSubmit}>
        {t('pageHomeConfirm')}
      </SubmitButton>
      {later}
    </>
  );

  const next = <SubmitButton isBusy={form.isBusy}>{t('label_next')}</SubmitButton>;

  return (
    <Form isPage form={form}>
      <SupportScreen {...frame} footer={isSet ? next : confirm}>
        {steps}
        <CountryField
          label={t('realaccount_residence')}
          countries={list.list.value.map((country) => ({ ...country, blocked: list.isProhibited(country) }))}
          {...field('countryOfResidenceId')}
        />
        {/* The broker does not return the citizenship. */}
        {!isSet && <CountryField label={t('realaccount_citizenship')} countries={list.list.value} {...field('countryOfCitizenshipId')} />}
        {isSet && <p className={styles.set}>{t('apptype_realaccount_residence_set')}</p>}
      </SupportScreen>
    </Form>
  );
}
