/** Leads the link of a tagged text to this page. A true link opens at once, in whatever way the person likes. */
export const withAddress = (text: string, address: string | undefined): string =>
  address ? text.replace(/<link\b[^>]*>/, () => `<link href="${address}">`) : text;
