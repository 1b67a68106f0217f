import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { silentLog } from '../../testing/silentLog';
import { type Handlers, StateHolder } from './stateHolder';

interface LoadEvent {
  readonly type: 'Load';
}

class ListHolder extends StateHolder<LoadEvent, string> {
  protected readonly name = 'ListHolder';
  protected readonly handlers: Handlers<LoadEvent> = { Load: () => Promise.reject(new Error('offline')) };
  constructor(changes: Subject<void>) {
    super({ log: silentLog }, { data: 'old' });
    this.follow(changes, () => ({ type: 'Load' }));
  }
}

it('tells a failed refresh of the user from one in the background', async () => {
  const changes = new Subject<void>();
  const holder = new ListHolder(changes);
  changes.next();
  await new Promise(setImmediate);
  expect(holder.state).toMatchObject({ data: 'old', error: {}, isBackground: true });
  await holder.add({ type: 'Load' });
  expect(holder.state).toMatchObject({ data: 'old', error: {}, isBackground: false });
});
