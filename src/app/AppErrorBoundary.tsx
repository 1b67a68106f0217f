import { Component, type ReactNode } from 'react';
import { StartFailure } from './StartFailure';

interface Props {
  readonly children: ReactNode;
}

/** Offers a reload. */
export class AppErrorBoundary extends Component<Props, { readonly isBroken: boolean }> {
  override state = { isBroken: false };

  static getDerivedStateFromError(): { readonly isBroken: boolean } {
    return { isBroken: true };
  }

  override componentDidCatch(error: unknown): void {
    reportError(error);
  }

  override render(): ReactNode {
    return this.state.isBroken ? <StartFailure /> : this.props.children;
  }
}
