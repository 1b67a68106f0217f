import { originHeaders } from '../http/pageHeaders';

const style = `*{box-sizing:border-box}body{margin:0;padding:24px 20px;font:16px/1.5 Roboto,system-ui,sans-serif;color:#282828}
html{background:#fff}main{max-width:420px;margin:0 auto}h1{margin:0 0 8px;font-size:22px}
button{display:block;width:100%;min-height:48px;margin-block-start:12px;border:1px solid #8489a3;border-radius:12px;background:none;color:inherit;font:inherit;font-weight:500}
[hidden]{display:none}[data-theme=dark]{background:#111113;color-scheme:dark}[data-theme=dark] body{color:#f1f1f2}`;

/**
 * Speaks with the service's package in the app, which passes the access token. The result goes to the broker only. An invalid token
 * makes the package request another one; the user's choice is then sent with that.
 */
const script = `
const parameters = new URLSearchParams(location.search);
const frameId = parameters.get('_');
const sessionId = String(Math.random());
const post = (name, facts) => parent.postMessage({ method: 'idCheck.' + name, frameId, sessionId, ...facts }, '*');
let kind, token, passed;

async function proceed() {
  const headers = { 'content-type': 'application/json' };
  const choice = passed === undefined ? {} : { method: 'POST', headers, body: JSON.stringify({ passed }) };
  const reply = await fetch('/websdk/checks/' + encodeURIComponent(token), choice).catch(() => undefined);
  if (reply?.status === 404) return post('onError', { code: 'invalid-token', error: 'Access token is invalid or expired' });
  if (!reply?.ok) return show('The service cannot be reached. Please try again.');
  ({ kind } = await reply.json());
  if (passed === undefined) {
    show('This page stands in for the identity service. Choose how its check ends.');
    return post('onInitialized');
  }
  show(passed ? 'Thank you. Your data are being checked.' : 'You could not be identified.', true);
  const reviewAnswer = passed ? 'GREEN' : 'RED';
  if (kind === 'account') {
    post('onApplicantSubmitted');
    post('onApplicantStatusChanged', passed ? { reviewStatus: 'pending' } : { reviewStatus: 'completed', reviewResult: { reviewAnswer } });
  } else {
    post('onApplicantActionSubmitted');
    post('onApplicantActionCompleted', { action: 'liveness', answer: reviewAnswer });
  }
}

function show(text, isOver = false) {
  document.querySelector('p').textContent = text;
  for (const button of document.querySelectorAll('button')) button.hidden = isOver;
}

addEventListener('message', ({ source, data }) => {
  if (source !== parent || !/^idCheck\\.(init|updateAccessToken)$/.test(data.method)) return;
  if (!data.accessToken) return show('Your session has expired.', true);
  token = data.accessToken;
  proceed();
});
addEventListener('DOMContentLoaded', () => {
  document.documentElement.dataset.theme = parameters.get('theme');
  for (const button of document.querySelectorAll('button')) {
    button.onclick = () => {
      passed = button.value === 'passed';
      proceed();
    };
  }
  new ResizeObserver(() => post('onResize', { height: document.body.offsetHeight })).observe(document.body);
  post('onReady');
});`;

/** The page that the app's package of the identity service shows in a frame. */
export const identityPage = {
  headers: originHeaders(script),
  html: `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>Identity service</title><style>${style}</style><script>${script}</script><main><h1>Identity service</h1><p></p><button value="passed" hidden>Passed</button><button value="failed" hidden>Not passed</button></main></html>`,
};
