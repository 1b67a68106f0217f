import { optional, optionalList, optionalText, optionalTime, required } from '../../core/wire/json';

/** A picture in one of its sizes. */
export interface NewsMedia {
  readonly url: string;
  readonly width: number | undefined;
}

export interface NewsPost {
  readonly id: number;
  readonly createTime: Date | undefined;
  /** Public address of the article. */
  readonly url: string | undefined;
  /** May contain character references, but no markup. */
  readonly title: string;
  readonly media: readonly NewsMedia[];
  /** HTML; missing in lists. */
  readonly content: string | undefined;
}

function readMedia(json: unknown): readonly NewsMedia[] {
  const map = optional(json, 'map', 'readMedia');
  const url = optionalText(map?.url, 'readMedia');
  return url ? [{ url, width: optional(map?.width, 'int', 'readMedia') }] : [];
}

export function readNewsPost(json: unknown): NewsPost {
  const map = required(json, 'map', 'readNewsPost');
  return {
    id: required(map.id, 'int', 'readNewsPost'),
    createTime: optionalTime(map.createTime, 'readNewsPost'),
    url: optionalText(map.url, 'readNewsPost'),
    title: required(map.title, 'string', 'readNewsPost'),
    media: (optionalList(map.media, readMedia, 'readNewsPost') ?? []).flat(),
    content: optionalText(map.content, 'readNewsPost'),
  };
}

export const writeNewsPost = ({ createTime, ...post }: NewsPost): object => ({ ...post, createTime: createTime?.toISOString() });
