import { urlOf } from '../../core/routing/urlOf';

type LinkTarget = { readonly kind: 'outside'; readonly url: string } | { readonly kind: 'inside'; readonly location: string };

const here = 'https://app.invalid';

/** Allowed targets of external links: http(s), mail, phone, and pages of the app. Others return undefined. */
export function linkTarget(href: string): LinkTarget | undefined {
  const url = urlOf(href, here);
  if (!url) return undefined;
  if (url.origin === here) {
    return href.startsWith('/') ? { kind: 'inside', location: `${url.pathname}${url.search}${url.hash}` } : undefined;
  }
  return /^(https?|mailto|tel):$/.test(url.protocol) ? { kind: 'outside', url: url.href } : undefined;
}
