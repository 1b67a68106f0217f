/** Whether an address from outside leads to the web: `javascript:` and `data:` would run inside the app. */
export const isWebAddress = (address: string): boolean => URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
