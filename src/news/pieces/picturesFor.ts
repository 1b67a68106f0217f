import { isWebAddress } from '../../core/routing/isWebAddress';
import type { NewsMedia } from '../model/newsPost';

/** Stands in for pictures that an editor has forgotten. */
const editorsPlaceholder = '/placeholder-510x382.jpeg';

/** The addresses of a picture: the one that fits the width in device pixels best, then those that may stand in for it. */
export function picturesFor(media: readonly NewsMedia[], width: number): readonly string[] {
  const distance = (each: NewsMedia): number => (each.width === undefined ? Number.POSITIVE_INFINITY : Math.abs(each.width - width));
  return media
    .filter(({ url }) => isWebAddress(url) && !url.includes(editorsPlaceholder))
    .sort((a, b) => (distance(a) === distance(b) ? 0 : distance(a) - distance(b)))
    .map(({ url }) => url);
}
