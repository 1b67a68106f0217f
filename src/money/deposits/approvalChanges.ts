import { distinctUntilChanged, map, type Observable, skip } from 'rxjs';
import type { UserService } from '../../session/model/userService';

/** Emits when the broker's approval of the user or of their bank card changes, because that affects the payment methods. */
export const approvalChanges = ({ user }: Pick<UserService, 'user'>): Observable<unknown> =>
  user.pipe(
    map((client) => `${client?.statusNumber} ${client?.bankCardStatus}`),
    distinctUntilChanged(),
    skip(1),
  );
