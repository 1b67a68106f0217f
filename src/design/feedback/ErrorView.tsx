import { mapErrorToFailure } from '../../app/core/failures';
import { useTexts } from '../../l10n/useTexts';
import { Button } from '../shared/Button';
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
        illustration="failure"
        title={t('error_text')}
        text={failure === undefined ? undefined : message(mapErrorToFailure(failure).l10n)}
        action={
          onRetry && (
            <Button variant="outlined" size="medium" icon="refresh" onPress={onRetry}>
              {t('error_load_again')}
            </Button>
          )
        }
      />
    </div>
  );
}
