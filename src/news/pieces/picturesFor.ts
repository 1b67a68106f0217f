import { isWebAddress } from '../../core/routing/isWebAddress';
import type { NewsMedia } from '../model/newsPost';

/** Placeholder in the editors' system, for articles without a picture. */
const editorsPlaceholder = '/placeholder-510x382.jpeg';

/** Addresses of a picture: first the size that fits the width in device pixels best, then alternatives. */
export function picturesFor(media: readonly NewsMedia[], width: number): readonly string[] {
  const distance = (each: NewsMedia): number => (each.width === undefined ? Number.POSITIVE_INFINITY : Math.abs(each.width - width));
  return media
    .filter(({ url }) => isWebAddress(url) && !url.includes(editorsPlaceholder))
    .sort((a, b) => (distance(a) === distance(b) ? 0 : distance(a) - distance(b)))
    .map(({ url }) => url);
}
