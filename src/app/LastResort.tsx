import { Component, type ReactNode } from 'react';
import { StartFailure } from './StartFailure';

interface Props {
  readonly children: ReactNode;
}

/** Where everything around the pages breaks, the app still offers a way on. */
export class LastResort extends Component<Props, { readonly isBroken: boolean }> {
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
