import { urlOf } from './urlOf';

/** Whether an external address is http(s): `javascript:` and `data:` would run inside the app. */
export const isWebAddress = (address: string): boolean => /^https?:$/.test(urlOf(address)?.protocol ?? '');
