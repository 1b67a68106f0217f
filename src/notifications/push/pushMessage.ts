import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { optionalText, required } from '../../core/wire/json';
import type { PushMessage } from '../../platform/pushMessages';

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
    data: map,
  };
}
