/** Languages that the programme's site speaks besides English, by its own names. */
const languages: Readonly<Record<string, string>> = { vi: 'vn', th: 'th' };

/** The programme's site and its terms. Where the site lies on the app's own address, `origin` completes it. */
export function interestAddresses(site: string, language: string, origin: string): { readonly website: string; readonly terms: string } {
  const website = new URL(`${site.replace(/\/$/, '')}/${languages[language] ?? 'en'}/`, origin).href;
  return { website, terms: `${website}terms` };
}
