import { type L10NMessage, noInternet, serviceUnavailable } from '../../core/failures';

/** Why the broker cannot be reached, for the user. Only the browser's "offline" is reliable: "online" may still lead nowhere. */
export const outage = (): L10NMessage => (globalThis.navigator?.onLine === false ? noInternet : serviceUnavailable);
