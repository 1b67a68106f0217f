import type { ApiDescriptor, ApiModel } from '../../backend/http/apiModel';
import { asList, asrMap, asrT, asT, isObject } from '../../core/json';

function readDescriptor(json: unknown): ApiDescriptor {
  const source = asrT(json, 'map', 'ApiDescriptor');
  const name = asT(source.name, 'string');
  const baseKey = asT(source.baseKey, 'string');
  return {
    base: asrT(source.base, 'string'),
    version: asrT(source.version, 'string'),
    path: asrT(source.path, 'string'),
    properties: asrMap(source.properties ?? {}, (value) => asrT(value, 'string')),
    ...(name === undefined ? {} : { name }),
    ...(baseKey === undefined ? {} : { baseKey }),
  };
}

/** The broker's areas and domains as the configuration lists them; list entries that are no objects are left out. */
export function readApiModel(json: unknown): ApiModel {
  const source = asT(json, 'map', 'ApiModel') ?? {};
  const domains = (asList(source.domains, (item) => item) ?? []).filter(isObject);
  const descriptors = (asList(source.value, (item) => item) ?? []).filter(isObject).flatMap((item) => Object.entries(item));
  return {
    domains: new Map(domains.map(({ key, value }) => [asrT(key, 'string'), asrT(value, 'list').map((domain) => asrT(domain, 'string'))])),
    descriptors: new Map(descriptors.filter(([, value]) => isObject(value)).map(([name, value]) => [name, readDescriptor(value)])),
  };
}
