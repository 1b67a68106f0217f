import { namedException } from '../../backend/http/failures';

export const NewsNotFoundException = namedException('NewsNotFoundException', { isExpected: true });
