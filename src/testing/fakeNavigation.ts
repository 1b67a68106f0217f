import { vi } from 'vitest';
import type { Navigation } from '../core/routing/navigation';

/** Records navigation without doing any. */
export const fakeNavigation = () =>
  ({
    path: '/',
    isReturn: false,
    isOpened: true,
    reset: vi.fn(),
    openTab: vi.fn(),
    restart: vi.fn(),
    push: vi.fn(async () => undefined),
    replace: vi.fn(),
    rename: vi.fn(),
    pop: vi.fn(),
  }) satisfies Navigation;
