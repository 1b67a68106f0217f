import { startRepeating } from './startRepeating';

interface Point {
  readonly clientX: number;
  readonly clientY: number;
}

/** Milliseconds after which a finger that rests means to repeat the step, not to scroll or to pull. */
const restTime = 400;
/** Milliseconds after which nobody scrolls any more: the finger has only slipped, and its steps stay. */
const longestRest = 1000;
/** Movement in pixels that a resting finger makes. */
const tremor = 2;
/** Movement in pixels that cancels the press: as much as browsers allow for a press of any other button. */
const slack = 15;

const distance = (a: Point, b: Point): number => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);

export interface Press {
  readonly move: (to: Point) => void;
  readonly release: () => void;
  /** The finger moves away, or the browser scrolls with it. */
  readonly leave: () => void;
  /** Ends the press. Its steps stay. */
  readonly cancel: () => void;
}

/** Repeats a step while a finger rests on a button. A short press is one step; a finger that soon moves away takes back its steps. */
export function pressAndRepeat(onStep: (count: number) => void, onTakeBack: () => void, start: Point): Press {
  const since = performance.now();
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
  const leave = (): void => {
    const isScroll = !isOver && stop !== undefined && performance.now() - since < longestRest;
    cancel();
    if (isScroll) onTakeBack();
  };
  rest();

  return {
    cancel,
    leave,
    move(to) {
      if (isOver) return;
      if (distance(to, start) > slack) leave();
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
