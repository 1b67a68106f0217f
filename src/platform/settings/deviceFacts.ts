import { appVersion, buildVersion } from '../../core/application';

/** Not available in every browser, and missing in the standard types. */
interface UserAgentData {
  readonly platform?: unknown;
  readonly mobile?: unknown;
  readonly brands?: unknown;
}

const dataOf = (browser: Navigator): UserAgentData => ('userAgentData' in browser ? ((browser.userAgentData ?? {}) as UserAgentData) : {});

/** Facts about this device for the broker, all as strings. */
export function deviceFacts(browser: Navigator, locale: Readonly<Record<string, string>>): Readonly<Record<string, string>> {
  const { platform, mobile } = dataOf(browser);
  return {
    os: 'android',
    version: buildVersion,
    'version.semver': appVersion,
    model: typeof platform === 'string' && platform ? platform : 'browser',
    manufacturer: browser.vendor || 'unknown',
    isPhysicalDevice: 'true',
    type: mobile === true ? 'mobile' : 'browser',
    ...locale,
  };
}
