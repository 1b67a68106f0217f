const vibrate = (milliseconds: number): void => {
  if ('vibrate' in navigator) navigator.vibrate(milliseconds);
};

export const vibration = {
  key: () => vibrate(8),
  wrongCode: () => vibrate(200),
};

export type Vibration = typeof vibration;
