import { createContext, type ReactNode } from 'react';

/** What stands at the end of the header over the trading pages; the shell hands it down. */
export const HeaderEnd = createContext<ReactNode>(null);
