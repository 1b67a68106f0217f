/** Runs the task when the next frame is on screen. For expensive results of a press, which would delay the response to it. */
export const afterFrame = (task: () => void): void => void requestAnimationFrame(() => requestAnimationFrame(task));
