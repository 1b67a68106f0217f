import type { ApiDescriptor, ApiModel } from '../../backend/http/apiModel';
import { isObject, optional, optionalList, required, requiredMap } from '../../core/wire/json';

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

/** Reads areas and domains. List entries that are no objects are ignored. */
export function readApiModel(json: unknown): ApiModel {
  const source = optional(json, 'map', 'ApiModel') ?? {};
  const domains = (optionalList(source.domains, (item) => item) ?? []).filter(isObject);
  const descriptors = (optionalList(source.value, (item) => item) ?? []).filter(isObject).flatMap((item) => Object.entries(item));
  return {
    domains: new Map(
      domains.map(({ key, value }) => [required(key, 'string'), required(value, 'list').map((domain) => required(domain, 'string'))]),
    ),
    descriptors: new Map(descriptors.filter(([, value]) => isObject(value)).map(([name, value]) => [name, readDescriptor(value)])),
  };
}
