const prefix = 'VITE_TEXT_';

/** Build settings that texts contain as `@@name@@`, for example `VITE_TEXT_siteHost`. */
export const textSettings: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(import.meta.env).flatMap(([name, value]) => (name.startsWith(prefix) ? [[name.slice(prefix.length), String(value)]] : [])),
);
