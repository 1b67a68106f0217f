import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';

/**
 * Whether a payment page opens in a tab of its own. Most payment services and banks forbid frames, and browsers send their cookies only to
 * frames on the same site.
 */
export const needsTab = (url: string, isFramed: boolean): boolean =>
  !isFramed && isWebAddress(url) && urlOf(url)?.origin !== globalThis.location?.origin;
