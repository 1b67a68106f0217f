import { appVersion, buildVersion, tenant } from '../../core/application';
import { ServiceKey } from '../../core/container';
import { randomId } from '../../core/randomId';
import type { Interceptor } from './chain';

/** The language in which the broker shall answer: `en`, `es-MX`. */
export const AcceptLanguageKey = new ServiceKey<() => string>('AcceptLanguage');

export const addHeaders = (language: () => string): Interceptor => ({
  onRequest({ headers, body }) {
    const id = randomId();
    headers.set('appVersion', appVersion);
    headers.set('buildVersion', buildVersion);
    headers.set('X-Tenant-Name', tenant);
    headers.set('X-Request-ID', id);
    headers.set('Request-ID', id);
    headers.set('Accept-Language', language());
    // The browser itself names the type of a form, with the boundary that it chose.
    if (typeof body === 'string') headers.set('Content-Type', 'application/json');
  },
});
