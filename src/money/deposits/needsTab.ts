import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';

/**
 * Whether a payment page opens in a tab of its own. Most payment services and banks forbid frames, and browsers send their cookies only to
 * frames on the same site. Without `isFramed`, pages of the app's own origin count as made for frames.
 */
export const needsTab = (url: string, isFramed = urlOf(url)?.origin === globalThis.location?.origin): boolean =>
  !isFramed && isWebAddress(url);
