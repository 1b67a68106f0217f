import { fromBase64 } from '../../core/base64';
import { isObject, type JsonObject } from '../../core/wire/json';

/** What a token says of itself; nothing when it is no JSON Web Token. */
export function tokenClaims(token: string): JsonObject {
  try {
    const claims: unknown = JSON.parse(new TextDecoder().decode(fromBase64(token.split('.')[1] ?? '')));
    return isObject(claims) ? claims : {};
  } catch {
    return {};
  }
}
