import type { Container } from '../../core/container';
import { NavigationKey, OutsideLinksKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { AppNavigation } from '../navigation/appNavigation';
import { PendingLink } from '../navigation/pendingLink';
import { takeOpenedMessage } from '../navigation/takeOpenedMessage';

/** Registers the navigation, and reads from the address how the app was opened. */
export function registerNavigation(container: Container): void {
  const navigation = new AppNavigation();
  const pendingLink = new PendingLink();
  const opened = takeOpenedMessage(navigation);
  if (opened?.link) pendingLink.set(opened.link);
  // The splash page is only for the plain address; links open their page directly.
  if (!opened && navigation.history.location.href === routes.preload.location()) navigation.replace(routes.splash.location());
  container.singleton(AppNavigation, () => navigation);
  container.singleton(NavigationKey, () => navigation);
  container.singleton(PendingLink, () => pendingLink);
  container.singleton(OutsideLinksKey, () => ({ open: (link) => pendingLink.set(link), openedMessage: opened?.id }));
}
