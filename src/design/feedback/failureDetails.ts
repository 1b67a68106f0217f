import { createContext } from 'react';
import type { AppException } from '../../core/failures';

/** Opens the page that tells all that is known of a failure. */
export const FailureDetails = createContext<((failure: AppException) => unknown) | undefined>(undefined);
