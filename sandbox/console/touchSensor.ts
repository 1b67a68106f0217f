import type { Routes } from '../http/routes';
import type { World } from '../world';

export const touchSensorPath = '/sandbox/touch-sensor.js';

/** Replaces the browser's WebAuthn API on machines without a fingerprint or face sensor. */
const standIn = (isWeak: boolean): string => `
(async () => {
  const own = globalThis.PublicKeyCredential;
  if (!navigator.credentials || (await own?.isUserVerifyingPlatformAuthenticatorAvailable().catch(() => false))) return;
  globalThis.PublicKeyCredential = class PublicKeyCredential {
    rawId = crypto.getRandomValues(new Uint8Array(16)).buffer;
    constructor({ extensions }) {
      // Real sensors derive a secret from this value.
      const first = ${!isWeak} && extensions?.prf?.eval.first;
      this.getClientExtensionResults = () => (first ? { prf: { enabled: true, results: { first } } } : {});
    }
    static isUserVerifyingPlatformAuthenticatorAvailable = async () => true;
  };
  const ask = async ({ publicKey }) => {
    if (confirm('Sandbox: touch the sensor?')) return new PublicKeyCredential(publicKey);
    throw new DOMException('Not recognized', 'NotAllowedError');
  };
  Object.assign(navigator.credentials, { create: ask, get: ask });
})();`;

/** Script that the served app loads; empty while the console's switch is off. */
export function touchSensorRoutes(routes: Routes, { settings }: World): void {
  routes.open('GET', touchSensorPath, ({ reply }) => {
    reply.type('text/javascript; charset=utf-8');
    return settings.touchSensor ? standIn(settings.weakSensor ?? false) : '';
  });
}
