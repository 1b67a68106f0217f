import type { ReactNode } from 'react';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { AuthService } from '../../session/model/authService';

/** What only a client sees leaves the screen with the session: its services end before the next page is there. */
export function OfClient({ children }: { readonly children: ReactNode }) {
  const status = useValue(useService(AuthService).status);
  return status === 'authorized' && children;
}
