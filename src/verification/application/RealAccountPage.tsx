import { AccountsService } from '../../accounts/model/accountsService';
import { AccountTypes } from '../../accounts/opening/AccountTypes';
import { HttpClient } from '../../backend/http/httpClient';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { Copies } from '../../design/cards/Copies';
import { Button } from '../../design/controls/Button';
import { Skeleton } from '../../design/controls/Skeleton';
import { StateView } from '../../design/feedback/StateView';
import { StepDots } from '../../design/paging/StepDots';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../model/kycService';
import styles from './RealAccountPage.module.css';
import { ResidenceCitizenshipStep } from './ResidenceCitizenshipStep';
import { RealAccountHolder } from './realAccountHolder';
import { signApplication } from './signApplication';

/** The application for a real account, in two steps. */
export function RealAccountPage() {
  const accounts = useService(AccountsService);
  const client = useService(HttpClient);
  const users = useService(UserService);
  const countries = useService(Countries);
  const kyc = useService(KYCService);
  const navigation = useService(NavigationKey);
  const analytics = useService(Analytics);
  const log = useService(Loggers).get('flowRegistration');
  const { t } = useTexts();
  const hasLiveAccount = () => users.user.value?.hasLiveAccount === true || accounts.accounts.value.some(({ isDemo }) => !isDemo);
  const holder = useHolder(() => {
    const sign = signApplication.bind(undefined, client);
    return new RealAccountHolder({ hasLiveAccount, users, countries, kyc, sign, navigation, analytics, log });
  });
  const state = useHolderState(holder);
  useValue(countries.list);
  const { add } = holder;

  const isLast = state.data?.step === 'accountType';
  const frame = {
    title: t(isLast ? 'registration_page_title' : 'residency_citizenship_title'),
    onBack: () => add({ type: 'BackToProfileEvent' }),
    screenName: 'realAccount',
  };
  const steps = (isLast || !hasLiveAccount()) && (
    <div className={styles.steps}>
      <StepDots count={2} current={isLast ? 1 : 0} />
    </div>
  );
  const later = (
    <Button variant="text" size="large" onPress={() => add({ type: 'BackToProfileEvent' })}>
      {t('realaccount_fill_later')}
    </Button>
  );

  if (!state.data) {
    return (
      <SupportScreen {...frame}>
        {steps}
        <StateView
          state={state}
          loading={
            <Copies count={2}>
              <div className={styles.field}>
                <Skeleton height={54} radius={12} />
              </div>
            </Copies>
          }
          onRetry={() => add({ type: 'LoadRealAccountEvent' })}
        >
          {() => null}
        </StateView>
      </SupportScreen>
    );
  }
  return (
    <StateView state={state}>
      {({ step, ...data }) =>
        step === 'accountType' ? (
          <SupportScreen {...frame} hasNoPadding footer={later}>
            <div className={styles.wide}>{steps}</div>
            <AccountTypes serverType="live" onCreated={() => add({ type: 'AccountCreatedRealAccountEvent' })} />
          </SupportScreen>
        ) : (
          <ResidenceCitizenshipStep
            {...data}
            frame={frame}
            steps={steps}
            later={later}
            list={countries}
            onSubmit={() => add({ type: 'NewLiveAccountSubmittedAnalyticsEvent' })}
            onConfirm={(signed) => holder.send({ type: 'SetAccountResidenceEvent', ...signed })}
          />
        )
      }
    </StateView>
  );
}
