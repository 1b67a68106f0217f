interface Press {
  readonly clientX: number;
  readonly clientY: number;
  readonly timeStamp: number;
}

const longest = 500;
const farthest = 30;

let last: Press | undefined;

if (typeof window !== 'undefined') {
  window.addEventListener(
    'pointerdown',
    ({ clientX, clientY, timeStamp }) => {
      last = { clientX, clientY, timeStamp };
    },
    { capture: true, passive: true },
  );
}

/** The press that has just opened a layer. */
export const lastPress = (): Press | undefined => last;

/** Whether a press is the other half of a double tap: it was meant for what lay there before. */
export const isSecondTap = (press: Press, first: Press | undefined): boolean =>
  first !== undefined &&
  press.timeStamp - first.timeStamp < longest &&
  Math.hypot(press.clientX - first.clientX, press.clientY - first.clientY) < farthest;
