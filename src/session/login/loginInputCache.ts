/** Last input on the sign-in page, kept while the app runs. Never contains the password. */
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
