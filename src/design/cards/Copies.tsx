import { Fragment, type ReactNode } from 'react';

interface Props {
  readonly count: number;
  readonly children: ReactNode;
}

/** The same again and again, as rows that are still loading. */
export const Copies = ({ count, children }: Props) =>
  Array.from({ length: count }, (_, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: one is as good as the other
    <Fragment key={index}>{children}</Fragment>
  ));
