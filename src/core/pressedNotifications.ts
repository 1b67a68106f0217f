/** Those pressed before the app has loaded: an iPhone opens the closed app first, and then reports to it what was pressed. */
export const pressedNotifications: { readonly id: unknown; readonly link: unknown }[] = [];

navigator.serviceWorker?.addEventListener('message', ({ data }) => {
  if (data?.type === 'message-opened') pressedNotifications.push(data);
});
