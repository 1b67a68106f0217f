import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { optionalText, required } from '../../core/wire/json';

/** A push message of the broker. */
export interface PushMessage {
  readonly title: string;
  readonly body: string;
  /** Address of a picture. */
  readonly image: string | undefined;
  /** Number of the trading account concerned. */
  readonly accountNumber: string | undefined;
  /** Also shown while nobody is signed in. */
  readonly isForEverybody: boolean;
  /** Id in the list of notifications. */
  readonly id: string | undefined;
  /** Page of the app to open. */
  readonly link: string | undefined;
}

const onlyText = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);

function readPicture(value: unknown): string | undefined {
  const address = onlyText(value);
  const url = address === undefined ? undefined : urlOf(address, location.origin);
  return url && isWebAddress(url.href) ? url.href : undefined;
}

export function readPushMessage(payload: unknown): PushMessage {
  const map = required(payload, 'map', 'readPushMessage');
  return {
    title: optionalText(map.title, 'title') ?? '',
    body: optionalText(map.body, 'body') ?? '',
    image: readPicture(map.image),
    accountNumber: optionalText(map['trading-account'], 'trading-account') || undefined,
    isForEverybody: map.landing === true || map.landing === 'true',
    id: onlyText(map.uniqueMessageId),
    link: onlyText(map.link),
  };
}
