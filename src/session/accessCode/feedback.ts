const vibrate = (milliseconds: number): void => {
  if ('vibrate' in navigator) navigator.vibrate(milliseconds);
};

/** What the thumb feels; devices that cannot vibrate stay quiet. */
export const feedback = {
  key: () => vibrate(8),
  wrongCode: () => vibrate(200),
};

export type Feedback = typeof feedback;
