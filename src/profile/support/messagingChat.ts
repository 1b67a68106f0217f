import { withTimeout } from '../../core/async/withTimeout';
import { isObject } from '../../core/wire/json';

const requestTimeout = 60_000;

/** Messaging channel for a language; most have none. */
export function messagingChannel(channels: unknown, language: string): string | undefined {
  const found = Array.isArray(channels) ? channels.find((each) => isObject(each) && each.locale === language) : undefined;
  return typeof found?.androidChannelKey === 'string' && found.androidChannelKey ? found.androidChannelKey : undefined;
}

/** Address of the channel, after checking that the service is available. */
export async function messagingChatAddress(service: string, channel: string, signal: AbortSignal): Promise<string> {
  const url = new URL(`${service}/${encodeURIComponent(channel)}`, location.origin);
  const answer = await withTimeout(
    requestTimeout,
    () => fetch(url, { signal }),
    () => new Error('No answer'),
  ).catch(() => undefined);
  if (!answer?.ok) throw new Error('Could not initialize Zendesk chat.');
  return url.href;
}
