/** After so many wrong attempts, the broker accepts a confirmation code no more. */
export const maxConfirmationAttempts = 5;
