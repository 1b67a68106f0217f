const linkTag = /<link\b[^<>]*>/gi;
const isAddress = (text: string): boolean => /^\u2066?(https?:\/)?\/\S+$/.test(text);

/** A corrected text with the link targets of the built-in one: a text service must not lead users to other sites. */
export function keepLinks(corrected: string, own: string): string {
  if (isAddress(own)) return own;
  const links = own.match(linkTag) ?? [];
  let next = 0;
  return corrected.replace(linkTag, () => links[next++] ?? '');
}
