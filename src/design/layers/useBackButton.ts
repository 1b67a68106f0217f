import { useEffect, useEffectEvent } from 'react';
import { closeOnBack } from './backButton';

/** For a page with a step back of its own: while there is one, the back button of browser or phone takes it as well. */
export function useBackButton(onBack: (() => unknown) | undefined): void {
  const goBack = useEffectEvent(() => void onBack?.());
  const isActive = onBack !== undefined;
  useEffect(() => (isActive ? closeOnBack(() => goBack()) : undefined), [isActive]);
}
