const prefix = 'VITE_TEXT_';

/** Build settings that texts name as `@@name@@`: `VITE_TEXT_siteHost` and the like. */
export const textSettings: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(import.meta.env).flatMap(([name, value]) => (name.startsWith(prefix) ? [[name.slice(prefix.length), String(value)]] : [])),
);
