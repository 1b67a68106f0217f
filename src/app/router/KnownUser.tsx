import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { LateNote } from '../../design/controls/LateNote';
import { Loader } from '../../design/controls/Loader';
import { ErrorView } from '../../design/feedback/ErrorView';
import { Screen } from '../../design/page/Screen';
import { UserService } from '../../session/model/userService';

/**
 * Wraps pages that would be wrong without the user's record, for example about their verification. The session opens before
 * it has arrived.
 */
export function KnownUser({ children }: { readonly children: ReactNode }) {
  const users = useService(UserService);
  const navigation = useService(NavigationKey);
  const user = useValue(users.user);
  // The record is cleared at sign-out, just before the page is.
  const [isKnown, setKnown] = useState(false);
  if (user && !isKnown) setKnown(true);
  const [failure, setFailure] = useState<unknown>();
  const load = useCallback(() => users.refresh().catch(setFailure), [users]);
  useEffect(() => {
    if (!users.user.value) void load();
  }, [users, load]);

  if (isKnown) return children;
  return (
    <Screen onBack={() => navigation.pop()}>
      {failure === undefined ? (
        <>
          <LateNote />
          <Loader />
        </>
      ) : (
        <ErrorView failure={failure} onRetry={load} />
      )}
    </Screen>
  );
}
