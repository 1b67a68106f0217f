import { fromBase64 } from '../../core/base64';
import { isObject, type JsonObject } from '../../core/wire/json';

/** Payload of a JSON Web Token; empty if the text is none. */
export function tokenClaims(token: string): JsonObject {
  try {
    const claims: unknown = JSON.parse(new TextDecoder().decode(fromBase64(token.split('.')[1] ?? '')));
    return isObject(claims) ? claims : {};
  } catch {
    return {};
  }
}
