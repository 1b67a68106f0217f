import { useTexts } from '../../l10n/useTexts';
import { EmptyView } from './EmptyView';

interface Props {
  /** Only if the page has no back button. */
  readonly onLeave?: () => unknown;
}

/** Replaces something that does not exist. There is no retry, because it would not help. */
export function MissingView({ onLeave }: Props) {
  const { t } = useTexts();
  return <EmptyView title={t('content_not_found_message')} action={onLeave && { label: t('label_back'), onPress: onLeave }} />;
}
