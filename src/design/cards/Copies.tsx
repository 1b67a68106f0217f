import { Fragment, type ReactNode } from 'react';

interface Props {
  readonly count: number;
  readonly children: ReactNode;
}

/** Repeats a row, for skeletons of lists. */
export const Copies = ({ count, children }: Props) =>
  Array.from({ length: count }, (_, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: one is as good as the other
    <Fragment key={index}>{children}</Fragment>
  ));
