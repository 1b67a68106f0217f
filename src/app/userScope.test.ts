import { BehaviorSubject } from 'rxjs';
import { expect, it } from 'vitest';
import { Container, ServiceKey } from '../core/container';
import { Loggers } from '../core/loggers';
import type { SessionStatus } from '../session/model/authService';
import { UserScope } from './userScope';

it('gives each client services of their own, also after some that did not end well', async () => {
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
  const userScope = new UserScope(container, { status }, async () => [{ name: 'Feature', register }], loggers.get('main'));
  const signIn = async (): Promise<object> => {
    status.next('authorized');
    await userScope.settled;
    return container.get(key);
  };

  const first = await signIn();
  status.next('signedOut');
  await userScope.settled;
  expect(() => container.get(key)).toThrow('not registered');
  expect(await signIn()).not.toBe(first);
});
