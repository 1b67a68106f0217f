import { mapErrorToFailure } from '../../app/core/failures';
import { useTexts } from '../../l10n/useTexts';
import { EmptyView } from './EmptyView';

interface Props {
  readonly failure?: unknown;
  readonly onRetry?: (() => unknown) | undefined;
}

/** In place of content that could not be had: what happened, and another try. */
export function ErrorView({ failure, onRetry }: Props) {
  const { t, message } = useTexts();
  return (
    <div role="alert">
      <EmptyView
        icon="alert"
        tone="down"
        title={t('error_text')}
        text={failure === undefined ? undefined : message(mapErrorToFailure(failure).l10n)}
        action={onRetry && { label: t('error_load_again'), icon: 'refresh', onPress: onRetry }}
      />
    </div>
  );
}
