import { useMatches } from '@tanstack/react-router';

/** Template of the current page, in the format of `routes`. */
export function useTemplate(): string | undefined {
  return useMatches()
    .at(-1)
    ?.fullPath.replace(/\$(\w+)/g, ':$1');
}
