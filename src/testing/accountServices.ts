import { BehaviorSubject } from 'rxjs';
import { AccountsService } from '../accounts/model/accountsService';
import { AmountVisibility } from '../accounts/model/amountVisibility';
import { Container, type Key } from '../core/container';
import { testAccount } from './testAccount';

/** Services for the components of a dollar account whose amounts are shown, and the given ones: as much of each as the test needs. */
export function accountServices(...others: readonly (readonly [key: Key<unknown>, service: unknown])[]): Container {
  const container = new Container();
  const active = new BehaviorSubject(testAccount({ id: 'A' }));
  const services = [[AccountsService, { active }], [AmountVisibility, { isShown$: new BehaviorSubject(true) }], ...others] as const;
  for (const [key, service] of services) container.singleton<unknown>(key, () => service);
  return container;
}
