import { startRepeating } from './startRepeating';

interface Point {
  readonly clientX: number;
  readonly clientY: number;
}

/** Milliseconds after which a finger that rests means to repeat the step, not to scroll or to pull. */
const restTime = 400;
/** Movement in pixels that a resting finger makes. */
const tremor = 2;
/** Movement in pixels that cancels the press. */
const slack = 10;

const distance = (a: Point, b: Point): number => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);

export interface Press {
  readonly move: (to: Point) => void;
  readonly release: () => void;
  readonly cancel: () => void;
}

/** Repeats a step while a finger rests on a button. A short press is one step; a finger that moves away makes none. */
export function pressAndRepeat(onStep: (count: number) => void, start: Point): Press {
  let isOver = false;
  let last = start;
  let stop: (() => void) | undefined;
  let resting: ReturnType<typeof setTimeout>;

  const rest = (): void => {
    clearTimeout(resting);
    resting = setTimeout(() => {
      stop = startRepeating(onStep);
    }, restTime);
  };
  const cancel = (): void => {
    isOver = true;
    clearTimeout(resting);
    stop?.();
  };
  rest();

  return {
    cancel,
    move(to) {
      if (isOver) return;
      if (distance(to, start) > slack) cancel();
      else if (!stop && distance(to, last) > tremor) {
        last = to;
        rest();
      }
    },
    release() {
      if (!isOver && !stop) onStep(1);
      cancel();
    },
  };
}
