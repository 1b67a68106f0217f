import { Failure } from '../http/failure';

export const missing = (what: string): never => {
  throw new Failure(404, `There is no such ${what}.`);
};
