import { createContext } from 'react';
import type { AppException } from '../../core/failures';

/** Opens the page with all details of a failure, and with a button for `retry`. */
export const FailureDetails = createContext<((failure: AppException, retry?: () => unknown) => unknown) | undefined>(undefined);
