import { IconButton } from '../../design/controls/IconButton';
import { copyText } from '../../design/feedback/copyText';
import { useTexts } from '../../l10n/useTexts';
import { useSupportChat } from './useSupportChat';

interface Props {
  /** Where the client asks from. */
  readonly screenName: string;
  /** What helps the support to find the matter; copied by a long press. */
  readonly supportInfo?: string | undefined;
}

/** The way to a person who helps, for the bar of a page. The page stays as it is below the chat. */
export function SupportChatButton({ screenName, supportInfo }: Props) {
  const open = useSupportChat(screenName);
  const { t } = useTexts();
  return (
    <IconButton
      icon="chat"
      label={t('profile_talk')}
      onPress={open}
      onLongPress={supportInfo === undefined ? undefined : () => copyText(supportInfo, t('support_buffer_copy'))}
    />
  );
}
