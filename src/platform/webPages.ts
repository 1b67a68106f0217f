import type { HttpClient } from '../backend/http/httpClient';
import { readWebAddress } from '../core/wire/readWebAddress';
import { brand } from '../l10n/brand';

const isVorlen = brand === 'vorlen';
const name = isVorlen ? 'vorlen' : 'qrv';

const sites = {
  portal: { target: `customer-portal-${name}`, query: {} },
  content: { target: `site-${name}-content`, query: isVorlen ? {} : { redirect: 'false' } },
} as const;

/** The address of one of the broker's web sites, or of a page on it. Some let the client in for minutes only, so each is asked for anew. */
export const findWebPage = (client: Pick<HttpClient, 'send'>, site: keyof typeof sites, page?: string): Promise<string> => {
  const { target, query } = sites[site];
  return client.send(
    { area: 'navigation', path: `targets/link/${target}`, query: { __replace_path: page, ...query }, bearer: 'device', refresh: true },
    readWebAddress,
  );
};

/** An address that comes some time after the tap: a browser that allows no new tab by then opens it in this one. */
export function openWebPage(url: string): void {
  const tab = window.open(url, '_blank');
  if (tab) tab.opener = null;
  else location.assign(url);
}
