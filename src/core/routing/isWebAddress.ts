import { urlOf } from './urlOf';

/** Whether an address from outside leads to the web: `javascript:` and `data:` would run inside the app. */
export const isWebAddress = (address: string): boolean => /^https?:$/.test(urlOf(address)?.protocol ?? '');
