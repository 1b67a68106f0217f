/** Addresses of the square flags by country code. In a chunk of its own: only pages that show flags load it. */
const files = import.meta.glob<string>('/node_modules/country-flag-icons/1x1/*.svg', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
});

export const flagUrls: ReadonlyMap<string, string> = new Map(
  Object.entries(files).map(([path, url]) => [path.slice(path.lastIndexOf('/') + 1, -'.svg'.length), url]),
);
