import 'react';

declare module 'react' {
  interface InputHTMLAttributes<T> {
    /** What password managers may suggest. Not a standard, but understood by Safari and others. */
    passwordrules?: string | undefined;
  }
}
