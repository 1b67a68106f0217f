import { useEffect } from 'react';
import { HttpClient } from '../../backend/http/httpClient';
import { appVersion, buildVersion } from '../../core/application';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { Card } from '../../design/cards/Card';
import { ListRow } from '../../design/cards/ListRow';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { StateView } from '../../design/feedback/StateView';
import { Icon } from '../../design/icons/Icon';
import { useTexts } from '../../l10n/useTexts';
import { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { openWebPage } from '../../platform/webPages';
import { AuthService } from '../../session/model/authService';
import { UserService } from '../../session/model/userService';
import { KYCService } from '../../verification/model/kycService';
import { SettingsCard } from '../settings/SettingsCard';
import { ContactCard } from './ContactCard';
import styles from './ProfileDetailsPage.module.css';
import { ProfileSummary } from './ProfileSummary';
import { ProfileDetailsHolder } from './profileDetailsHolder';

/** The user's profile, the app's settings and account actions. */
export function ProfileDetailsPage() {
  const users = useService(UserService);
  const session = useService(AuthService);
  const kyc = useService(KYCService);
  const client = useService(HttpClient);
  const countries = useService(Countries);
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowProfile');
  const { t } = useTexts();
  const holder = useHolder(() => new ProfileDetailsHolder({ users, session, kyc, client, navigation, openWebPage, log }));
  const state = useHolderState(holder);
  const { add } = holder;
  useValue(countries.list);
  useEffect(() => {
    // Only needed for the flag.
    countries.load().catch(() => undefined);
  }, [countries]);

  const open = (location: string): void => void navigation.push(location);
  const refresh = () => add({ type: 'RefreshProfileDetailsEvent' });
  // The session knows it without the user's record, too.
  const userId = state.data?.user.id ?? session.userId;

  return (
    <SupportScreen
      title={t('profile_detail_title')}
      screenName="profile"
      supportInfo={`${userId === undefined ? '' : `Id: ${userId}\n`}v.${appVersion} (${buildVersion})`}
    >
      <PullToRefresh onRefresh={refresh}>
        <div className={styles.page}>
          <StateView state={state} onRetry={refresh}>
            {({ user, loadingState }) => (
              <>
                <ProfileSummary
                  user={user}
                  loadingState={loadingState}
                  loadAvatar={users.loadAvatar}
                  onRefresh={refresh}
                  onVerify={() => add({ type: 'VerifyUserEvent' })}
                />
                <ContactCard user={user} country={countries.byId(user.countryId)?.shortCode} />
              </>
            )}
          </StateView>
          {/* Settings and sign-out also work without the user's record. */}
          <SettingsCard />
          <Card hasNoPadding>
            <ListRow
              start={<Icon name="lock" />}
              title={t('profile_detail_change_pin_code')}
              hasArrow
              isDisabled={!session.lock.hasCode}
              onPress={() => open(routes.accessCodeConfirmation.location())}
            />
            <ListRow
              start={<Icon name="shield" />}
              title={t('profile_detail_change_password')}
              hasArrow
              onPress={() =>
                open(routes.changePassword.location({ confirmationCodeProvider: state.data?.user.phone === undefined ? 'email' : 'phone' }))
              }
            />
            <ListRow
              start={<Icon name="edit" />}
              title={t('profile_details_edit_profile_button')}
              end={<Icon name="external" size={18} />}
              onPress={() => add({ type: 'EditProfileEvent' })}
            />
          </Card>
          <Card hasNoPadding>
            <ListRow start={<Icon name="signOut" />} title={t('profile_detail_log_out')} onPress={() => add({ type: 'LogOutEvent' })} />
            <ListRow
              start={<Icon name="remove" />}
              title={t('delete_account_button')}
              tone="danger"
              onPress={() => add({ type: 'DeleteAccountEvent' })}
            />
          </Card>
          <p className={styles.version}>
            v.{appVersion} ({buildVersion})
          </p>
        </div>
      </PullToRefresh>
    </SupportScreen>
  );
}
