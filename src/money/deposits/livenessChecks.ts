import type { TradingAccount } from '../../accounts/model/account';
import { AppException } from '../../core/failures';
import type { KYCService } from '../../verification/model/kycService';
import type { DepositKycInfo } from './createDeposit';
import { depositCheck } from './depositCheck';
import type { DepositFormData } from './depositForm';
import type { DepositStatusLink, DepositStatusMessage } from './depositStatusLink';

/** A deposit that the broker has accepted, but that is not paid yet. */
export interface RequestedDeposit {
  readonly account: Pick<TradingAccount, 'id'>;
  readonly reply: DepositKycInfo;
  /** What the user has confirmed. */
  readonly data: DepositFormData;
  /** Where the payment page returns to. */
  readonly returnUrl: string;
}

interface Parts {
  readonly kyc: Pick<KYCService, 'checkLiveness'>;
  /** Opens a connection for the result of one check. */
  readonly openLink: (inspectionId: string) => Pick<DepositStatusLink, 'created' | 'completed' | 'dispose'>;
}

interface Course {
  /** Aborted when the user leaves the form. */
  readonly left: AbortSignal;
  /** Tells the user when the broker takes long. */
  readonly wait: <Result>(work: () => Promise<Result>) => Promise<Result>;
}

interface Finished {
  readonly at: number;
  readonly deposit: RequestedDeposit;
}

/** Milliseconds after which the user has given up the deposit. */
const lifetime = 30 * 60_000;

const keyOf = ({ account, data }: Pick<RequestedDeposit, 'account' | 'data'>): string =>
  JSON.stringify([account.id, data.provider.id, data.amount, data.paymentCurrency.code, data.fieldValues]);

/** Runs the checks that some payment methods require before a deposit. */
export class LivenessChecks {
  readonly #parts: Parts;
  /** Checks that the user has completed, but whose results are missing. */
  readonly #finished = new Map<string, Finished>();

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** A deposit with the same input whose check the user has completed before. They do not have to repeat it. */
  finished(asked: Pick<RequestedDeposit, 'account' | 'data'>): RequestedDeposit | undefined {
    const found = this.#finished.get(keyOf(asked));
    return found && Math.abs(Date.now() - found.at) < lifetime ? found.deposit : undefined;
  }

  /** Only the broker's result counts. Undefined if the user cancels. */
  async run(deposit: RequestedDeposit, { left, wait }: Course): Promise<DepositStatusMessage | undefined> {
    const { inspectionId, inspectionData } = deposit.reply;
    if (inspectionId === undefined || !inspectionData) throw new AppException();
    const { kyc, openLink } = this.#parts;
    const link = openLink(inspectionId);
    left.addEventListener('abort', () => link.dispose());
    const check = async (): Promise<boolean> => {
      if (this.finished(deposit) === deposit) return true;
      if (left.aborted || !(await kyc.checkLiveness(inspectionData, left))) return false;
      this.#finished.set(keyOf(deposit), { at: Date.now(), deposit });
      return true;
    };
    const outcome = await depositCheck({ link, check, wait });
    this.#finished.delete(keyOf(deposit));
    return outcome;
  }
}
