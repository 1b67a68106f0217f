import { createContext } from 'react';
import type { AppException } from '../../core/failures';

/** Opens the page with all details of a failure. */
export const FailureDetails = createContext<((failure: AppException) => unknown) | undefined>(undefined);
