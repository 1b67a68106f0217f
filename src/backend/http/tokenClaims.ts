import { isObject, type JsonObject } from '../../core/json';

/** What a token says of itself; nothing when it is no JSON Web Token. */
export function tokenClaims(token: string): JsonObject {
  try {
    const claims: unknown = JSON.parse(atob((token.split('.')[1] ?? '').replaceAll('-', '+').replaceAll('_', '/')));
    return isObject(claims) ? claims : {};
  } catch {
    return {};
  }
}
