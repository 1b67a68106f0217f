/**
 * Text behind a line of results: names each figure that exceeds its limit, given as `[name, figure, limit]`, and lets the measurement
 * fail then.
 */
export function judge(...figures) {
  const faults = figures.filter(([, figure, limit]) => !(figure <= limit));
  if (faults.length === 0) return '';
  process.exitCode = 1;
  return `  ✗ ${faults.map(([name, figure, limit]) => `${name} ${Number(figure.toFixed(2))}, limit ${limit}`).join('; ')}`;
}
