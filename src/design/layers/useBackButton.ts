import { useEffect, useEffectEvent } from 'react';
import { closeOnBack } from './backButton';

/** For pages with steps: as long as `onBack` is defined, the back button calls it. */
export function useBackButton(onBack: (() => unknown) | undefined): void {
  const goBack = useEffectEvent(() => void onBack?.());
  const isActive = onBack !== undefined;
  useEffect(() => (isActive ? closeOnBack(() => goBack()) : undefined), [isActive]);
}
