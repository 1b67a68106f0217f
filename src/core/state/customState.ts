/** Derived from the record, never stored in it. */
type CustomStateStatus = 'empty' | 'loading' | 'data' | 'error';

export interface StateChange<Data> {
  readonly isLoading?: boolean;
  readonly data?: Data | undefined;
  readonly error?: unknown;
  /** The user did not start what has failed: with data on screen, the error is not shown. */
  readonly isBackground?: boolean;
}

interface StateViews<Data, View> {
  empty: (data: Data | undefined) => View;
  loading: () => View;
  data: (data: Data) => View;
  error: (error: unknown) => View;
}

/** Immutable state that every state holder emits. */
export class CustomState<Data> {
  readonly revision: number = 0;
  readonly isLoading: boolean = false;
  readonly data: Data | undefined = undefined;
  readonly error: unknown = undefined;
  readonly isBackground: boolean = false;

  static initial<Data>(start: StateChange<Data> = {}): CustomState<Data> {
    return Object.assign(new CustomState<Data>(), start);
  }

  get status(): CustomStateStatus {
    if (this.isLoading) return 'loading';
    if (this.error !== undefined) return 'error';
    return this.data === undefined ? 'empty' : 'data';
  }

  /** Raises the revision. The error stays while the data are loaded again; any other change clears it, unless it brings one. */
  copyWith(change: StateChange<Data> = {}): CustomState<Data> {
    const error = change.isLoading ? this.error : undefined;
    return Object.assign(new CustomState<Data>(), this, { error, isBackground: false }, change, { revision: this.revision + 1 });
  }

  when<View>(views: StateViews<Data, View>): View {
    switch (this.status) {
      case 'loading':
        return views.loading();
      case 'empty':
        return views.empty(this.data);
      case 'data':
        return views.data(this.data as Data);
      case 'error':
        // A failed refresh never hides existing data.
        return this.data === undefined ? views.error(this.error) : views.data(this.data);
    }
  }
}
