import { useMatches } from '@tanstack/react-router';

/** The template of the address on screen, in the form of the route table. */
export function useTemplate(): string | undefined {
  return useMatches()
    .at(-1)
    ?.fullPath.replace(/\$(\w+)/g, ':$1');
}
