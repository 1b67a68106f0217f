import type { L10NMessage } from '../../core/failures';
import { required } from '../../core/wire/json';

export interface NewsCategory {
  readonly id: number;
  readonly name: L10NMessage;
}

export function readNewsCategory(json: unknown): NewsCategory {
  const map = required(json, 'map', 'readNewsCategory');
  const id = required(map.id, 'int', 'readNewsCategory');
  return { id, name: { l10NKey: `news_category_${id}`, defaultValue: required(map.name, 'string', 'readNewsCategory') } };
}

export const writeNewsCategory = ({ id, name }: NewsCategory): object => ({ id, name: name.defaultValue });
