const hex = (byte: number): string => byte.toString(16).padStart(2, '0');

/** A new UUID of version 4. `crypto.randomUUID` exists on secure addresses only; a phone on the home network has a plain one. */
export function randomId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  const digits = [...bytes]
    .map((byte, i) => (i === 6 ? (byte & 0x0f) | 0x40 : i === 8 ? (byte & 0x3f) | 0x80 : byte))
    .map(hex)
    .join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
