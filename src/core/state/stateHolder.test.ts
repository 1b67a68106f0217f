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
  constructor(data: string | undefined, changes: Subject<void>) {
    super({ log: silentLog }, { data });
    this.follow(changes, () => ({ type: 'Load' }));
  }
}

it.each([
  { refresh: 'in the background, with data on screen', data: 'old', isOwn: false, isTold: false },
  { refresh: 'in the background, with nothing on screen', data: undefined, isOwn: false, isTold: true },
  { refresh: 'that the user asked for', data: 'old', isOwn: true, isTold: true },
])('tells of a failed refresh $refresh: $isTold', async ({ data, isOwn, isTold }) => {
  const changes = new Subject<void>();
  const holder = new ListHolder(data, changes);
  if (isOwn) void holder.add({ type: 'Load' });
  else changes.next();
  await new Promise(setImmediate);
  expect([holder.state.data, holder.state.error !== undefined]).toEqual([data, isTold]);
});
