import { Avatar, type LoadAvatar } from '../../design/controls/Avatar';
import { ListRow } from '../../design/controls/ListRow';
import { useTexts } from '../../l10n/useTexts';
import type { User } from '../../session/model/user';

interface Props {
  readonly user: User;
  readonly loadAvatar: LoadAvatar;
  readonly onPress: () => unknown;
}

/** Who is signed in, and the way to their profile and settings. */
export function ProfileRow({ user, loadAvatar, onPress }: Props) {
  const { t, message } = useTexts();
  return (
    <ListRow
      start={<Avatar id={user.avatarId} load={loadAvatar} size={44} />}
      title={user.fullName || t('profile_detail_title')}
      subtitle={message(user.status)}
      hasArrow
      onPress={onPress}
    />
  );
}
