/** Status numbers of money movements as the API sends them. */
export const movementStatus = {
  undefined: -1,
  unpaid: 0,
  inProgress: 1,
  paid: 2,
  failed: 4,
  rejected: 5,
  cancelled: 6,
  csReview: 7,
  csApproved: 8,
  financeApproved: 9,
  financeRejected: 10,
} as const;

/** Status names in the console. */
export const movementStatusNames: ReadonlyMap<number, string> = new Map([
  [movementStatus.unpaid, 'unpaid'],
  [movementStatus.inProgress, 'in progress'],
  [movementStatus.paid, 'paid'],
  [movementStatus.failed, 'failed'],
  [movementStatus.rejected, 'rejected'],
  [movementStatus.cancelled, 'cancelled'],
  [movementStatus.csReview, 'in review'],
  [movementStatus.csApproved, 'approved by support'],
  [movementStatus.financeApproved, 'approved by finance'],
  [movementStatus.financeRejected, 'rejected by finance'],
]);

const ended: readonly number[] = [movementStatus.paid, movementStatus.failed, movementStatus.rejected, movementStatus.cancelled];

/** Whether the client is notified of this status. */
export const isEnd = (status: number): boolean => ended.includes(status);

export const movementType = { deposit: 0, withdrawal: 1, transfer: 2, bonus: 3, rebate: 4 } as const;

/** A withdrawal is debited when requested and refunded when it fails; everything else is credited once paid. */
export function holdsMoney(type: number, status: number): boolean {
  return type === movementType.withdrawal ? status === movementStatus.paid || !isEnd(status) : status === movementStatus.paid;
}
