import { isWebAddress } from '../routing/isWebAddress';
import { required } from './json';

/** Reads an address that the browser will open. Only http(s) is allowed. */
export function readWebAddress(json: unknown): string {
  const url = required(required(json, 'map', 'link').url, 'string', 'url');
  if (!isWebAddress(url)) throw new Error('No web address');
  return new URL(url).href;
}
