import { useRouter } from '@tanstack/react-router';
import { useEffect } from 'react';
import { CodeFailure } from '../../core/async/fetchCode';
import { noAnswer } from '../../core/failures';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { RouteFailure } from '../../core/routing/route';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { EmptyView } from '../../design/feedback/EmptyView';
import { useRecovery } from '../../design/feedback/useRecovery';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';

/** Replaces a page that failed, and shows unknown addresses. */
export function PageFailure({ error }: { readonly error?: unknown }) {
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowError');
  const router = useRouter();
  const { t, message } = useTexts();
  const isMissing = error instanceof CodeFailure;
  const isAddress = error === undefined || error instanceof RouteFailure;
  // Not an error for the user, but a notice, such as that of an accepted payment.
  const isNotice = isMissing && error.l10n !== noAnswer;
  const leave = () => navigation.reset(routes.preload.location());
  const loadAgain = () => router.invalidate();
  // If only the page's code is missing, it can be loaded again. A page that failed needs a reload.
  const retry = isMissing && !error.isStuck ? loadAgain : () => location.reload();

  useEffect(() => {
    if (isAddress) log.warning('No page has this address', 'PageFailure');
    else if (isMissing) log.exception('The code of a page cannot be loaded', error, 'PageFailure');
    else log.critical('A page broke', error, 'PageFailure');
  }, [isAddress, isMissing, error, log]);

  useRecovery(isMissing, loadAgain, true);

  return (
    <Screen onBack={leave}>
      <EmptyView
        isPage
        {...(isAddress && { title: t('content_not_found_message') })}
        {...(isNotice ? { icon: 'clock', tone: 'warn' } : !isAddress && { icon: 'alert', tone: 'down', title: t('error_text') })}
        text={isMissing ? message(error.l10n) : undefined}
        action={isAddress ? { label: t('common_ok'), onPress: leave } : { label: t('error_load_again'), icon: 'refresh', onPress: retry }}
      />
    </Screen>
  );
}

export const PageNotFound = () => <PageFailure />;
