/** Addresses of square flags by country code. A separate chunk, loaded only by pages with flags. */
const files = import.meta.glob<string>('/node_modules/country-flag-icons/1x1/*.svg', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
});

export const flagUrls: ReadonlyMap<string, string> = new Map(
  Object.entries(files).map(([path, url]) => [path.slice(path.lastIndexOf('/') + 1, -'.svg'.length), url]),
);
