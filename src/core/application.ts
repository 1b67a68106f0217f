import { version } from '../../package.json';

/** Version that the app reports to the broker. */
export const appVersion: string = version;
export const buildVersion = '8449';
export const applicationId = 1;
export const tenant = 'qrv';
/** Updated by an app store. Everywhere else, a reload opens the new version. */
export const isStoreBuild = import.meta.env.VITE_STORE_BUILD === '1';
