let isPressing = false;
let waiting: (() => void)[] = [];

/** The click follows the release at once. */
function release(): void {
  isPressing = false;
  setTimeout(() => {
    const tasks = waiting;
    waiting = [];
    for (const task of tasks) task();
  });
}

globalThis.addEventListener?.(
  'mousedown',
  ({ button }) => {
    // After another button, the browser's menu may keep the release to itself.
    isPressing = button === 0;
  },
  { capture: true },
);
// Text that is dragged away ends the press without a release.
for (const type of ['mouseup', 'dragend']) globalThis.addEventListener?.(type, release, { capture: true });

/**
 * For changes that a press causes elsewhere, such as the error of the field that it leaves: they might move the pressed control
 * before its click. Runs the task at once if nothing is pressed. A touch presses when the finger is lifted, like a quick mouse.
 */
export function afterPress(task: () => void): void {
  if (isPressing) waiting.push(task);
  else task();
}
