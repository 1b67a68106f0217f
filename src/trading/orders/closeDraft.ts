/** The trade whose sheet is open, and how much of it to close. Removed when the sheet closes, or when the request is sent. */
export interface CloseDraft {
  readonly orderId: number;
  readonly volume?: string | undefined;
}

export const closeDraftName = 'close';
