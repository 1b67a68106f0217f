const vibrate = (milliseconds: number): void => {
  if ('vibrate' in navigator) navigator.vibrate(milliseconds);
};

/** Vibration patterns. */
export const feedback = {
  key: () => vibrate(8),
  wrongCode: () => vibrate(200),
};

export type Feedback = typeof feedback;
