import { useTexts } from '../../l10n/useTexts';
import { EmptyView } from './EmptyView';

interface Props {
  /** Where the page itself shows no way back. */
  readonly onLeave?: () => unknown;
}

/** In place of one thing that does not exist, or no longer does: no other try would bring it. */
export function MissingView({ onLeave }: Props) {
  const { t } = useTexts();
  return <EmptyView title={t('content_not_found_message')} action={onLeave && { label: t('label_back'), onPress: onLeave }} />;
}
