import { BehaviorSubject } from 'rxjs';

/** While a payment page is open whose result the app shows next. */
export const isPaymentOpen$ = new BehaviorSubject(false);
