import { Component, type ReactNode } from 'react';
import { StartFailure } from './StartFailure';

interface Props {
  readonly children: ReactNode;
}

/** Where everything around the pages breaks, the app still offers a way on. */
export class LastResort extends Component<Props, { readonly error?: unknown }> {
  override state: { readonly error?: unknown } = {};

  static getDerivedStateFromError(error: unknown): { readonly error: unknown } {
    return { error };
  }

  override render(): ReactNode {
    return 'error' in this.state ? <StartFailure error={this.state.error} /> : this.props.children;
  }
}
