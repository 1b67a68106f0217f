import { IconButton } from '../../design/controls/IconButton';
import { copyText } from '../../design/feedback/copyText';
import { useTexts } from '../../l10n/useTexts';
import { useSupportChat } from './useSupportChat';

interface Props {
  /** Screen that the user comes from. */
  readonly screenName: string;
  /** Details for support, copied by a long press. */
  readonly supportInfo?: string | undefined;
}

/** Button for the bar of a page that opens the support chat. The page below keeps its state. */
export function SupportChatButton({ screenName, supportInfo }: Props) {
  const open = useSupportChat(screenName);
  const { t } = useTexts();
  if (!open) return null;
  return (
    <IconButton
      icon="chat"
      label={t('profile_talk')}
      onPress={open}
      onLongPress={supportInfo === undefined ? undefined : () => copyText(supportInfo, t('support_buffer_copy'))}
    />
  );
}
