import { Big } from 'big.js';

/** Converts records with decimals into plain JSON. */
export function pack(value: unknown): unknown {
  if (value instanceof Big) return { decimal: value.toFixed() };
  if (Array.isArray(value)) return value.map(pack);
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, pack(each)]));
}

export function unpack(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(unpack);
  if (value === null || typeof value !== 'object') return value;
  if ('decimal' in value && typeof value.decimal === 'string') return new Big(value.decimal);
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, unpack(each)]));
}
