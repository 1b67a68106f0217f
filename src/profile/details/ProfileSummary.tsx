import { Button } from '../../design/controls/Button';
import { Skeleton } from '../../design/controls/Skeleton';
import { Avatar, type LoadAvatar } from '../../design/pictures/Avatar';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';
import { needsApproval } from '../../verification/model/moneyRules';
import styles from './ProfileSummary.module.css';
import type { ProfileDetailsData } from './profileDetailsHolder';

interface Props extends ProfileDetailsData {
  readonly loadAvatar: LoadAvatar;
  readonly onRefresh: () => unknown;
  readonly onVerify: () => unknown;
}

export function ProfileSummary({ user, loadingState, loadAvatar, onRefresh, onVerify }: Props) {
  return (
    <section className={styles.summary}>
      <Avatar id={user.avatarId} load={loadAvatar} size={96} />
      <h2 className={styles.name}>{user.fullName}</h2>
      {loadingState === 'isLoading' && <Skeleton width={80} height={24} />}
      {loadingState === 'isFailed' && <RefreshFailure onRetry={onRefresh} />}
      {loadingState === 'isReady' && <VerificationStatus user={user} onVerify={onVerify} />}
    </section>
  );
}

/** Compact, because the rest of the profile is still visible. */
function RefreshFailure({ onRetry }: { readonly onRetry: () => unknown }) {
  const { t } = useTexts();
  return (
    <>
      <p className={styles.failure} role="alert">
        {t('error_text')}
      </p>
      <Button variant="text" icon="refresh" onPress={onRetry}>
        {t('error_load_again')}
      </Button>
    </>
  );
}

function VerificationStatus({ user, onVerify }: { readonly user: User; readonly onVerify: () => unknown }) {
  const { t, message } = useTexts();
  return (
    <>
      <p className={styles.status} data-status={user.statusNumber}>
        {message(user.status)}
      </p>
      {needsApproval(user) && (
        <Button variant="text" onPress={onVerify}>
          {t('profile_detail_verify_account')}
        </Button>
      )}
    </>
  );
}
