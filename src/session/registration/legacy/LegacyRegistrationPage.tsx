import type { ReactNode } from 'react';
import { Loggers } from '../../../core/log/loggers';
import { NavigationKey } from '../../../core/routing/navigation';
import { useService } from '../../../core/services';
import { useHolder, useHolderState } from '../../../core/state/useHolder';
import { StateView } from '../../../design/feedback/StateView';
import { useBackButton } from '../../../design/layers/useBackButton';
import { TaggedText } from '../../../design/text/TaggedText';
import { Texts } from '../../../l10n/texts';
import { useTexts } from '../../../l10n/useTexts';
import { Analytics } from '../../../platform/analytics/analytics';
import { RemoteConfiguration } from '../../../platform/configuration/remoteConfiguration';
import { Countries } from '../../../platform/countries/countries';
import { LoginInputCache } from '../../login/loginInputCache';
import { ProhibitedCountrySheet } from '../ProhibitedCountrySheet';
import { RegistrationScreen, type StepFrame } from '../RegistrationScreen';
import { useRegistration } from '../useRegistration';
import { LegacyCodeStep } from './LegacyCodeStep';
import { LegacyContactsStep } from './LegacyContactsStep';
import { LegacyNameStep } from './LegacyNameStep';
import styles from './LegacyRegistrationPage.module.css';
import { LegacyHolder, type TakenContact } from './legacyHolder';

const steps = ['buildPhonePassPage', 'buildSMSCodePage', 'buildNamePage'] as const;

/** The older registration: all steps on one page. */
export function LegacyRegistrationPage() {
  const registration = useRegistration();
  const countries = useService(Countries);
  const texts = useService(Texts);
  const cache = useService(LoginInputCache);
  const configuration = useService(RemoteConfiguration);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const holder = useHolder(() => {
    const isReplaced = () => configuration.bool('show_legacy_start_page');
    return new LegacyHolder({ registration, countries, texts, cache, isReplaced, navigation, analytics, log });
  });
  const state = useHolderState(holder);
  const { add } = holder;
  const { page = 'buildPhonePassPage', taken } = state.data ?? {};
  const back = taken
    ? () => add({ type: 'ClearError' })
    : page === 'buildSMSCodePage'
      ? () => add({ type: 'PageChanged', page: 'buildPhonePassPage' })
      : undefined;

  const isAbove = taken !== undefined || page !== 'buildPhonePassPage';
  // After the contacts are confirmed, there is no way back.
  useBackButton(isAbove ? () => back?.() : undefined);

  const frame = {
    step: steps.indexOf(page),
    stepCount: steps.length,
    title: t('registration_page_title'),
    onBack: isAbove ? back : () => navigation.pop(),
  };
  const logIn = <TaggedText text={t('registration_have_account_note')} onLink={() => add({ type: 'LogIn' })} />;

  const step = (): ReactNode => {
    if (taken) return <ContactTaken frame={frame} taken={taken} logIn={logIn} />;
    if (page === 'buildSMSCodePage') {
      return <LegacyCodeStep frame={frame} onAccepted={() => add({ type: 'PageChanged', page: 'buildNamePage' })} />;
    }
    if (page === 'buildNamePage') return <LegacyNameStep frame={frame} send={() => holder.send({ type: 'Finish' })} />;
    return <LegacyContactsStep frame={frame} logIn={logIn} send={() => holder.send({ type: 'CreateLeadEvent' })} />;
  };
  return (
    <>
      <StateView state={state}>{step}</StateView>
      <ProhibitedCountrySheet onLeave={() => navigation.pop()} />
    </>
  );
}

interface TakenProps {
  readonly frame: StepFrame;
  readonly taken: TakenContact;
  readonly logIn: ReactNode;
}

function ContactTaken({ frame, taken: { kind, text }, logIn }: TakenProps) {
  const { t } = useTexts();
  return (
    <RegistrationScreen {...frame}>
      <div className={styles.taken}>
        <h2>
          {t(kind === 'phone' ? 'registration_phone_error_exist' : 'registration_email_error_exist')}: <bdi>{text}</bdi>
        </h2>
        <p>{logIn}</p>
      </div>
    </RegistrationScreen>
  );
}
