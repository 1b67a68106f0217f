import { isWebAddress } from '../routing/isWebAddress';
import { required } from './json';

/** The broker's answer decides where the browser goes: only the web is a place to go to. */
export function readWebAddress(json: unknown): string {
  const url = required(required(json, 'map', 'link').url, 'string', 'url');
  if (!isWebAddress(url)) throw new Error('No web address');
  return new URL(url).href;
}
