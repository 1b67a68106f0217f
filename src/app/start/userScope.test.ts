import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { Container, ServiceKey } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import type { SessionStatus } from '../../session/model/authService';
import { UserScope } from './userScope';

it('creates new services for each user, also after a failed start or sign-out', async () => {
  const loggers = new Loggers({}, []);
  const container = new Container();
  container.singleton(Loggers, () => loggers);
  const key = new ServiceKey<object>('service');
  const register = (scope: Container): void =>
    scope.singleton(key, () => ({
      dispose: () => {
        throw new Error('no end');
      },
    }));
  const status = new BehaviorSubject<SessionStatus>('unknown');
  const load = vi.fn(async () => [{ name: 'Feature', register }]).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const userScope = new UserScope(container, { status }, load, loggers.get('main'));
  const signIn = async (): Promise<object> => {
    status.next('authorized');
    await userScope.ready;
    return container.get(key);
  };

  await expect(signIn()).rejects.toThrow('check your connection');
  await userScope.ready;
  const first = container.get(key);
  status.next('signedOut');
  await vi.waitFor(() => expect(() => container.get(key)).toThrow('not registered'));
  expect(await signIn()).not.toBe(first);
});
