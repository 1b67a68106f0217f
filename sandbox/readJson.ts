/** More than any message needs; deeper nesting could overflow the stack of recursive code such as the console's. */
const maxLevels = 50;

export function isShallow(value: unknown, levels = maxLevels): boolean {
  if (typeof value !== 'object' || value === null) return true;
  return levels > 0 && Object.values(value).every((each) => isShallow(each, levels - 1));
}

/** Throws for invalid JSON and for nesting that is too deep. */
export function readJson(text: string): unknown {
  const value: unknown = JSON.parse(text);
  if (!isShallow(value)) throw new SyntaxError('The JSON is nested too deeply.');
  return value;
}
