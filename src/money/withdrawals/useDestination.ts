import { useEffect, useState } from 'react';
import { useValue } from '../../core/state/useHolder';
import { useDraft } from '../../design/form/useDraft';
import { isWithdrawalDestination, type WithdrawalDestination } from './withdrawalDestination';
import type { WithdrawalDestinations } from './withdrawalDestinations';

/**
 * The destination that the previous page passed. After a reload only its kind is known, so it is restored if the user has a single
 * destination of that kind. Null if the user has to select it again, undefined while the destinations are loading.
 */
export function useDestination(destinations: WithdrawalDestinations, extra: unknown): WithdrawalDestination | null | undefined {
  const { read, write } = useDraft<string>('destination');
  const passed = isWithdrawalDestination(extra) ? extra : undefined;
  const [key] = useState(() => passed?.key ?? read());
  const { data: known, error } = useValue(destinations.states);
  const isMissing = !passed && key !== undefined && !known;

  useEffect(() => {
    if (passed) write(passed.key);
  }, [passed, write]);
  useEffect(() => {
    if (isMissing) void destinations.load();
  }, [destinations, isMissing]);

  if (passed) return passed;
  if (isMissing && error === undefined) return undefined;
  const [found = null, ...others] = known?.filter((each) => each.key === key) ?? [];
  return others.length > 0 ? null : found;
}
