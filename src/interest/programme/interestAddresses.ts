/** Languages of the programme's website besides English, with its own codes. */
const languages: Readonly<Record<string, string>> = { vi: 'vn', th: 'th' };

/** Addresses of the programme's website and terms. `origin` completes a relative address. */
export function interestAddresses(site: string, language: string, origin: string): { readonly website: string; readonly terms: string } {
  const website = new URL(`${site.replace(/\/$/, '')}/${languages[language] ?? 'en'}/`, origin).href;
  return { website, terms: `${website}terms` };
}
