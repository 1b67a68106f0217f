import { appVersion, buildVersion, tenant } from '../../core/application';
import { ServiceKey } from '../../core/container';
import type { Interceptor } from './chain';

/** Language of the broker's responses: `en`, `es-MX`. */
export const AcceptLanguageKey = new ServiceKey<() => string>('AcceptLanguage');

export const addHeaders = (language: () => string): Interceptor => ({
  onRequest({ id, headers, body }) {
    headers.set('appVersion', appVersion);
    headers.set('buildVersion', buildVersion);
    headers.set('X-Tenant-Name', tenant);
    headers.set('X-Request-ID', id);
    headers.set('Request-ID', id);
    headers.set('Accept-Language', language());
    // For a form the browser sets the type itself, with the boundary that it has chosen.
    if (typeof body === 'string') headers.set('Content-Type', 'application/json');
  },
});
