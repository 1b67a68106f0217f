import snsWebSdk from '@sumsub/websdk';
import type { IdentityCheckSession } from '../model/identityCheck';

interface Options extends Pick<IdentityCheckSession, 'accessToken' | 'renewToken' | 'log'> {
  /** Where the frame is inserted. */
  readonly place: HTMLElement;
  /** Empty: the service that the token names, or the package's usual one. */
  readonly address: string;
  readonly language: string;
  /** The service's page runs. */
  readonly onReady: () => void;
  /** The user has done their part. */
  readonly onSubmitted: () => void;
  /** The service has checked a selfie. */
  readonly onChecked: () => void;
}

const submissions = new Set([
  'idCheck.onApplicantSubmitted',
  'idCheck.onApplicantResubmitted',
  'idCheck.onApplicantActionSubmitted',
  'idCheck.onApplicantActionResubmitted',
]);

/** Shows the page of the identity service, which may use the camera. Returns a function that removes it. */
export function launchService({ place, address, accessToken, renewToken, language, log, onReady, onSubmitted, onChecked }: Options) {
  let status = 'init';
  const changeStatus = ({ reviewStatus }: { readonly reviewStatus: string }): void => {
    log(`The SDK status was changed: ${status} -> ${reviewStatus}`);
    status = reviewStatus;
  };
  const service = snsWebSdk
    .init(accessToken, renewToken)
    // The package accepts messages only of exactly this origin.
    .withBaseUrl(address && new URL(address, location.origin).origin)
    .withConf({ lang: language, theme: document.documentElement.dataset.theme === 'dark' ? 'dark' : 'light' })
    .on('idCheck.onResize', () => {
      // While nothing is scrolled, the package takes the window for what scrolls, and does not get to errors further down.
      if (place.parentElement?.scrollTop === 0) place.parentElement.scrollTop = 1;
    })
    .on('idCheck.onApplicantStatusChanged', changeStatus)
    .on('idCheck.onApplicantActionStatusChanged', changeStatus)
    .on('idCheck.onApplicantActionCompleted', ({ answer }) => {
      log(`The SDK result: ${answer}`);
      onChecked();
    })
    .on('idCheck.onError', ({ code }) => log(`The SDK event: idCheck.onError ${code}`))
    .onMessage((name) => {
      log(`The SDK event: ${name}`);
      if (name === 'idCheck.onReady') onReady();
      if (submissions.has(name)) onSubmitted();
    })
    .build();
  service.launch(place);
  return () => service.destroy();
}
