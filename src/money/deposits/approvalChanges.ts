import { distinctUntilChanged, map, type Observable, skip } from 'rxjs';
import type { UserService } from '../../session/model/userService';

/** Tells whenever the broker thinks otherwise of the client than before: then other ways to pay may be open. */
export const approvalChanges = ({ user }: Pick<UserService, 'user'>): Observable<unknown> =>
  user.pipe(
    map((client) => client?.statusNumber),
    distinctUntilChanged(),
    skip(1),
  );
