import { useEffect, useState } from 'react';
import { useService } from '../../core/services';
import { Checkbox } from '../../design/fields/Checkbox';
import { ConfirmSheet } from '../../design/layers/ConfirmSheet';
import { countryName } from '../../design/options/CountrySheet';
import { useTexts } from '../../l10n/useTexts';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import type { Country } from '../../platform/countries/country';
import styles from './ProhibitedCountrySheet.module.css';
import { useRegistration } from './useRegistration';

/** Asks users whom the broker sees in an unsupported country to confirm that they do not live there. The device's language tells nothing. */
export function ProhibitedCountrySheet({ onLeave }: { readonly onLeave: () => void }) {
  const registration = useRegistration();
  const countries = useService(Countries);
  const configuration = useService(RemoteConfiguration);
  const { t } = useTexts();
  const [country, setCountry] = useState<Country>();
  const [isOpen, setOpen] = useState(false);
  const [isTicked, setTicked] = useState(false);

  useEffect(() => {
    if (registration.isNoResident) return;
    let isGone = false;
    Promise.all([countries.locate(), configuration.ready]).then(
      ([located]) => {
        // Users who have already chosen their country have answered the question.
        if (isGone || !located || !countries.isProhibited(located) || registration.input.residenceIso) return;
        setCountry(located);
        setOpen(true);
      },
      () => undefined,
    );
    return () => {
      isGone = true;
    };
  }, [registration, countries, configuration]);

  const value = country ? countryName(country) : '';
  const confirm = (): void => {
    registration.isNoResident = true;
    setOpen(false);
  };
  return (
    <ConfirmSheet
      isOpen={isOpen}
      onClose={onLeave}
      onConfirm={confirm}
      isConfirmDisabled={!isTicked}
      title={t('prohibited_country_modal_title')}
    >
      <p className={styles.text}>{t('prohibited_country_modal_message_first', { value })}</p>
      <p className={styles.text}>{t('prohibited_country_modal_message_second', { value })}</p>
      <Checkbox label={t('prohibited_country_modal_checkbox', { value })} value={isTicked} onChange={setTicked} />
    </ConfirmSheet>
  );
}
