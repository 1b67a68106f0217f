import { appVersion, buildVersion } from '../../core/application';

/** Where the browser tells it: not in every one, and not in the standard types yet. */
interface UserAgentData {
  readonly platform?: unknown;
  readonly mobile?: unknown;
  readonly brands?: unknown;
}

const dataOf = (browser: Navigator): UserAgentData => ('userAgentData' in browser ? ((browser.userAgentData ?? {}) as UserAgentData) : {});

/** What the broker is told about this device, all as texts. */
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
