/** More than any message has; without a limit a single one could exhaust whoever walks through it, such as the console. */
const mostLevels = 50;

export function isShallow(value: unknown, levels = mostLevels): boolean {
  if (typeof value !== 'object' || value === null) return true;
  return levels > 0 && Object.values(value).every((each) => isShallow(each, levels - 1));
}

/** Throws for what is no JSON, and for lists within lists without an end. */
export function readJson(text: string): unknown {
  const value: unknown = JSON.parse(text);
  if (!isShallow(value)) throw new SyntaxError('The JSON is nested too deeply.');
  return value;
}
