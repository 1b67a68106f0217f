import { Connectivity } from '../../backend/http/connectivity';
import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { WebPage } from '../../design/web/WebPage';

/** Shows an external page. Its caller gets whether the success address was reached. */
export function BrowserPage({ params: { initialUrl, successUrl, faultUrl, goBackProps } }: PageProps<typeof routes.browser>) {
  const navigation = useService(NavigationKey);
  const connectivity = useService(Connectivity);
  return (
    <WebPage
      url={initialUrl}
      successUrl={successUrl}
      faultUrl={faultUrl}
      onEnd={navigation.pop}
      canReach={() => connectivity.check()}
      canGoBack={goBackProps}
    />
  );
}
