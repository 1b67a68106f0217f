import { createContext, type ReactNode } from 'react';

/** Element at the end of the header above the trading pages. The shell provides it. */
export const HeaderEnd = createContext<ReactNode>(null);
