/** What was typed last on the sign-in page, for as long as the app runs. Never the password. */
export class LoginInputCache {
  countryIso: string | undefined;
  phone: string | undefined;
  email: string | undefined;

  clear(): void {
    this.countryIso = undefined;
    this.phone = undefined;
    this.email = undefined;
  }
}
