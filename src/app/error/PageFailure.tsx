import { useEffect } from 'react';
import { Loggers } from '../../core/loggers';
import { NavigationKey } from '../../core/navigation';
import { RouteFailure } from '../../core/route';
import { routes } from '../../core/routes';
import { useService } from '../../core/services';
import { EmptyView } from '../../design/feedback/EmptyView';
import { Screen } from '../../design/page/Screen';
import { useTexts } from '../../l10n/useTexts';

/** Stands in the place of a page that broke, or of an address that leads nowhere. */
export function PageFailure({ error }: { readonly error?: unknown }) {
  const navigation = useService(NavigationKey);
  const log = useService(Loggers).get('flowError');
  const { t } = useTexts();
  const isAddress = error === undefined || error instanceof RouteFailure;
  const leave = () => navigation.go(routes.preload.location());

  useEffect(() => {
    if (isAddress) log.warning('No page has this address', 'PageFailure');
    else log.critical('A page broke', error, 'PageFailure');
  }, [isAddress, error, log]);

  return (
    <Screen onBack={leave}>
      <EmptyView
        isPage
        icon="alert"
        tone="down"
        title={t('error_text')}
        action={isAddress ? { label: t('common_ok'), onPress: leave } : { label: t('error_load_again'), onPress: () => location.reload() }}
      />
    </Screen>
  );
}

export const PageNotFound = () => <PageFailure />;
