import { expect, it } from 'vitest';
import { Container, ServiceKey } from '../../core/container';
import { Loggers } from '../../core/log/loggers';
import { keptLog } from '../../testing/keptLog';
import { configure } from './configure';

it('continues after a module that fails, and waits for asynchronous services', async () => {
  const { entries, output } = keptLog();
  const container = new Container();
  container.singleton(Loggers, () => new Loggers({}, [output]));
  const slow = new ServiceKey<string>('slow');

  await configure(container, 'base', [
    {
      name: 'Broken',
      register: () => {
        throw new Error('no luck');
      },
    },
    { name: 'Slow', register: (target) => target.asyncSingleton(slow, async () => 'ready') },
  ]);

  expect(container.get(slow)).toBe('ready');
  expect(entries.filter((entry) => entry.level === 'exception').map((entry) => [entry.tag, entry.message])).toEqual([
    ['MainDIConfigurator', 'no luck'],
  ]);
});

it('disposes a scope’s services in reverse order despite failures, and keeps the base scope', async () => {
  const container = new Container();
  const ended: string[] = [];
  const failure = new Error('no end');
  const [first, second, third] = [new ServiceKey<object>('first'), new ServiceKey<object>('second'), new ServiceKey<object>('third')];
  container.pushScope();
  container.singleton(first, () => ({ dispose: () => void ended.push('first') }));
  container.singleton(second, () => ({ dispose: () => Promise.reject(failure) }));
  container.singleton(third, () => ({ dispose: () => void ended.push('third') }));
  for (const key of [first, second, third]) container.get(key);
  expect(await container.popScope()).toEqual([failure]);
  expect(ended).toEqual(['third', 'first']);
  expect(() => container.get(first)).toThrow('first is not registered');
  await expect(container.popScope()).rejects.toThrow('base scope');
});
