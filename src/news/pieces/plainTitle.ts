/** Belongs to a separate document, where nothing is loaded or executed. */
let area: HTMLTextAreaElement | undefined;

/** Decodes character references in titles, such as `&amp;` or `&#8217;`. Everything else stays as it is. */
export function plainTitle(title: string): string {
  if (!title.includes('&')) return title;
  area ??= document.implementation.createHTMLDocument('').createElement('textarea');
  area.innerHTML = title;
  return area.value;
}
