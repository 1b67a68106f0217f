import { createContext, type ReactNode } from 'react';

/** Element at the end of the header of the pages about an account. The shell provides it. */
export const HeaderEnd = createContext<ReactNode>(null);
