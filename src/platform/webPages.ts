import type { HttpClient } from '../backend/http/httpClient';
import { readWebAddress } from '../core/wire/readWebAddress';
import { brand } from '../l10n/brand';

const isVorlen = brand === 'vorlen';
const name = isVorlen ? 'vorlen' : 'qrv';

const sites = {
  portal: { target: `customer-portal-${name}`, query: {} },
  content: { target: `site-${name}-content`, query: isVorlen ? {} : { redirect: 'false' } },
} as const;

/**
 * Address of one of the broker's web sites, or of a page there. Some contain a ticket that expires within minutes, so each
 * is requested when needed.
 */
export const findWebPage = (client: Pick<HttpClient, 'send'>, site: keyof typeof sites, page?: string): Promise<string> => {
  const { target, query } = sites[site];
  return client.send(
    { area: 'navigation', path: `targets/link/${target}`, query: { __replace_path: page, ...query }, bearer: 'device' },
    readWebAddress,
  );
};

/** For an address that arrives some time after the tap: if the browser then blocks a new tab, it opens in this one. */
export function openWebPage(url: string): void {
  const tab = window.open(url, '_blank');
  if (tab) tab.opener = null;
  else location.assign(url);
}
