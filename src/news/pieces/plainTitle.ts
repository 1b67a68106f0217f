/** Of a document of its own: nothing in it is ever loaded or run. */
let area: HTMLTextAreaElement | undefined;

/** Titles come with character references, as `&amp;` or `&#8217;`. Anything else in them stands for itself. */
export function plainTitle(title: string): string {
  if (!title.includes('&')) return title;
  area ??= document.implementation.createHTMLDocument('').createElement('textarea');
  area.innerHTML = title;
  return area.value;
}
