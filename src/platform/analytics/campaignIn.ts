import type { Attribution } from './analytics';

/** Parameters of addresses in advertisements and links of partners, by the name under which the app keeps them. The first given one counts. */
const parameters = {
  campaign: ['campaign', 'c', 'utm_campaign'],
  media_source: ['media_source', 'utm_source'],
  af_channel: ['af_channel', 'utm_medium'],
  af_ad_id: ['af_ad_id', 'utm_content'],
  af_ad: ['af_ad', 'utm_term'],
} as const;

const longest = 200;

/** The campaign that the query of an address names. Anybody can write such an address: nothing else in it counts. */
export function campaignIn(search: string): Attribution {
  const query = new URLSearchParams(search);
  const found = Object.entries(parameters).map(([name, aliases]) => [
    name,
    aliases.map((alias) => query.get(alias)?.trim().slice(0, longest)).find(Boolean),
  ]);
  return Object.fromEntries(found.filter(([, value]) => value));
}
