const grounds = [
  ['#0d1f5c', '#2f63e6', '#dfe8ff'],
  ['#3a2606', '#a87414', '#ffe7ad'],
  ['#f0a58a', '#f8d5a8', '#5b3c63'],
  ['#0b2e33', '#2c7a7b', '#ffb26b'],
  ['#2b1742', '#7b4bb3', '#f4d9ff'],
  ['#10261c', '#2f8f5b', '#d7ffe6'],
] as const;

/** Generates a chart-like picture, different for each post. */
export function newsPicture(id: number, width: number, height: number): string {
  const [dark, light, line] = grounds[id % grounds.length] ?? grounds[0];
  const heightAt = (i: number): number => 380 - i * 18 - 46 * Math.sin(i * 1.3 + id) - 20 * Math.cos(i * 2.9 + id * 2);
  const points = Array.from({ length: 11 }, (_, i) => [i * 82 - 10, heightAt(i)] as const);
  const curve = points
    .map(([x, y], i) => {
      const [beforeX, beforeY] = points[i - 1] ?? [x, y];
      const middle = (beforeX + x) / 2;
      return i === 0 ? `M${x} ${y}` : `C${middle} ${beforeY} ${middle} ${y} ${x} ${y}`;
    })
    .join('');
  const [x, y] = points[8] ?? [0, 0];
  const bars = Array.from({ length: 20 }, (_, i) => {
    const size = 60 + 50 * Math.abs(Math.sin(i * 1.7 + id));
    return `<rect x="${i * 41 + 8}" y="${533 - size}" width="22" height="${size}" rx="4"/>`;
  }).join('');
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 533" width="${width}" height="${height}">
<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="${dark}"/><stop offset="1" stop-color="${light}"/></linearGradient></defs>
<rect width="800" height="533" fill="url(#a)"/><circle cx="${140 + ((id * 97) % 520)}" cy="150" r="210" fill="${line}" opacity=".07"/>
<g fill="${line}" opacity=".12">${bars}</g><path d="${curve}" fill="none" stroke="${line}" stroke-width="7" stroke-linecap="round"/>
<circle cx="${x}" cy="${y}" r="26" fill="${line}" opacity=".25"/><circle cx="${x}" cy="${y}" r="11" fill="${line}"/></svg>`;
}
