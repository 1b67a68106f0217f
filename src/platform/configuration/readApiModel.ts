import type { ApiDescriptor, ApiModel } from '../../backend/http/apiModel';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { isObject, jsonDecode, optional, optionalList, required, requiredMap } from '../../core/wire/json';

function readDescriptor(json: unknown): ApiDescriptor {
  const source = required(json, 'map', 'ApiDescriptor');
  const name = optional(source.name, 'string');
  const baseKey = optional(source.baseKey, 'string');
  return {
    base: required(source.base, 'string'),
    version: required(source.version, 'string'),
    path: required(source.path, 'string'),
    properties: requiredMap(source.properties ?? {}, (value) => required(value, 'string')),
    ...(name === undefined ? {} : { name }),
    ...(baseKey === undefined ? {} : { baseKey }),
  };
}

const entriesOf = (list: unknown): readonly (readonly [string, unknown])[] =>
  (optionalList(list, (item) => item) ?? []).filter(isObject).flatMap((item) => Object.entries(item));

/** Reads areas and domains. List entries that are no objects are ignored. */
export function readApiModel(json: unknown): ApiModel {
  const source = optional(json, 'map', 'ApiModel') ?? {};
  const domains = (optionalList(source.domains, (item) => item) ?? []).filter(isObject);
  return {
    domains: new Map(
      domains.map(({ key, value }) => [required(key, 'string'), required(value, 'list').map((domain) => required(domain, 'string'))]),
    ),
    descriptors: new Map(
      entriesOf(source.value)
        .filter(([, value]) => isObject(value))
        .map(([name, value]) => [name, readDescriptor(value)]),
    ),
  };
}

/** Reads the descriptors in the broker's settings: a list, or an object that contains it. Unusable ones are ignored. */
export function readDescriptors(json: unknown): ReadonlyMap<string, ApiDescriptor> {
  const content = jsonDecode(json);
  const list = isObject(content) ? jsonDecode(content.value) : content;
  const readable = (Array.isArray(list) ? entriesOf(list) : []).flatMap(([name, value]): [string, ApiDescriptor][] => {
    try {
      const descriptor = readDescriptor(jsonDecode(value));
      const address = urlOf(descriptor.base, location.origin);
      return address && isWebAddress(address.href) ? [[name, descriptor]] : [];
    } catch {
      return [];
    }
  });
  return new Map(readable);
}
