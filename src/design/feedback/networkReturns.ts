import { createContext } from 'react';
import { NEVER, type Observable } from 'rxjs';

/** Emits whenever the broker can be reached again. */
export const NetworkReturns = createContext<Observable<unknown>>(NEVER);
