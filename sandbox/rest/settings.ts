import type { Device } from '../clients/state';
import { Failure } from '../http/failure';
import type { Routes } from '../http/routes';
import type { World } from '../world';
import { configurationJson } from './remoteConfiguration';

export function settingsRoutes(routes: Routes, { sessions, store }: World): void {
  const known = (serialNumber: string): Device | undefined => store.state.devices.find((device) => device.serialNumber === serialNumber);
  const device = (serialNumber: string): Device => {
    const found = known(serialNumber);
    if (found) return found;
    const added: Device = { serialNumber, settings: {}, properties: {} };
    store.state.devices.push(added);
    return added;
  };

  routes.device('GET', '/api/settings/v1/settings/:serialNumber/1', (call) => {
    const { api } = store.state.configuration;
    const found = known(call.parameter('serialNumber'));
    const client = store.state.clients.find(({ id }) => id === found?.clientId);
    // Choices made on this device take precedence.
    return { ...client?.settings, ...found?.settings, ...(api === undefined ? {} : { api }) };
  });

  routes.device('POST', '/api/settings/v1/settings', ({ body }) => {
    // Addresses of the broker come only from the broker.
    const { api: _, ...settings } = body.texts('settings');
    const changed = device(body.text('serialNumber'));
    Object.assign(changed.settings, settings);
    const client = store.state.clients.find(({ id }) => id === changed.clientId);
    if (client) client.settings = { ...client.settings, ...settings };
  });

  routes.device('POST', '/api/settings/v1/devices', ({ body }) => {
    const properties = body.texts('properties');
    Object.assign(device(body.text('serialNumber')).properties, properties);
  });

  routes.user('POST', '/api/settings/v1/users/device', ({ body, token }) => sessions.link(device(body.text('serialNumber')), token));

  routes.user('DELETE', '/api/settings/v1/users/device', ({ query, client, token }) => {
    const linked = known(query.text('SerialNumber'));
    if (linked?.clientId === client.id) delete linked.clientId;
    sessions.end(token);
  });

  routes.device('GET', '/api/settings/v1/applications/android/global', ({ origin }) => ({
    os: 'android',
    version: '3.23.0',
    buildType: 'release',
    tenant: 'global',
    force: false,
    url: `${origin}/site/store`,
  }));

  routes.device('GET', '/api/settings/v1/application-configuration/:applicationId', (call) => {
    if (call.parameter('applicationId') !== '1') throw new Failure(501);
    return configurationJson(store.state.configuration);
  });
}
