import { namedException } from '../../backend/http/failures';

export const WrongVerificationCodeException = namedException('WrongVerificationCodeException', { isExpected: true });
export const IncorrectPasswordException = namedException('IncorrectPasswordException', { isExpected: true });

/** No user has this phone number or e-mail address. */
export const ResourceForPasswordChangeNotFoundException = namedException('ResourceForPasswordChangeNotFoundException');
