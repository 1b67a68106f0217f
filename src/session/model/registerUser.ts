import type { Container } from '../../core/container';
import { Loggers } from '../../core/logging/loggers';
import { HttpClient } from '../../backend/http/client';
import { NamedStores } from '../../backend/storage/namedStores';
import { UserService } from './userService';

/** The user is loaded before the session opens, so the service lives as long as the app; the session clears it. */
export function registerBase(container: Container): void {
  container.singleton(UserService, () => {
    const store = container.get(NamedStores).open('UserStorage');
    return new UserService(container.get(HttpClient), store, container.get(Loggers).get('serviceUser'));
  });
}
