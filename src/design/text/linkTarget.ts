import { urlOf } from '../../core/routing/urlOf';

type LinkTarget = { readonly kind: 'outside'; readonly url: string } | { readonly kind: 'inside'; readonly location: string };

const here = 'https://app.invalid';

/** Where a link from outside may lead: the web, mail, telephone, and the app's own pages. Anything else leads nowhere. */
export function linkTarget(href: string): LinkTarget | undefined {
  const url = urlOf(href, here);
  if (!url) return undefined;
  if (url.origin === here) {
    return href.startsWith('/') ? { kind: 'inside', location: `${url.pathname}${url.search}${url.hash}` } : undefined;
  }
  return /^(https?|mailto|tel):$/.test(url.protocol) ? { kind: 'outside', url: url.href } : undefined;
}
