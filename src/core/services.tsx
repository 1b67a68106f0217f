import { createContext, type ReactNode, useContext, useState } from 'react';
import type { Container, Key } from './container';

const ContainerContext = createContext<Container | undefined>(undefined);

export function Services({ container, children }: { readonly container: Container; readonly children: ReactNode }) {
  return <ContainerContext value={container}>{children}</ContainerContext>;
}

/** Returns the same instance for the component's whole life. */
export function useService<T>(key: Key<T>): T {
  const container = useContext(ContainerContext);
  if (!container) throw new Error('No container above this component');
  const [service] = useState(() => ({ instance: container.get(key) }));
  return service.instance;
}
