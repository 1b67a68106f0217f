type Texts = Readonly<Record<string, string | number | undefined>>;

const longest = 5000;

/** Tells the broker where the user came from. */
export function leadSource(page: string, attribution: Texts, origin: Texts): string {
  const url = new URL(page, location.origin);
  const campaign = {
    utm_campaign: attribution.campaign ?? attribution.c ?? attribution.shortlink,
    utm_source: attribution.media_source,
    utm_medium: attribution.af_channel,
    utm_content: attribution.af_ad_id,
    utm_term: attribution.af_ad,
  };
  for (const [name, value] of Object.entries({ ...attribution, ...campaign, ...origin })) {
    if (value !== undefined && value !== '') url.searchParams.set(name, String(value));
  }
  return url.href.slice(0, longest);
}
