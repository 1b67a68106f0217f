import type { ReactNode } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { AuthService } from '../../session/model/authService';

/** Hides pages of the signed-in area at sign-out, because their services are disposed before the next page is ready. */
export function OfUser({ children }: { readonly children: ReactNode }) {
  const status = useValue(useService(AuthService).status);
  return status === 'authorized' && children;
}
