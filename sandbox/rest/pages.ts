import type { FastifyReply } from 'fastify';
import { movementStatus } from '../clients/movementStatus';
import type { Client } from '../clients/state';
import { escaped } from '../http/html';
import { consoleHeaders, framedHeaders } from '../http/pageHeaders';
import type { Call, Routes } from '../http/routes';
import type { World } from '../world';

const style = `*{box-sizing:border-box}body{margin:0;padding:24px 20px;font:16px/1.5 Roboto,system-ui,sans-serif;background:#f3f4f6;color:#282828}
main{max-width:420px;margin:0 auto;padding:24px;background:#fff;border-radius:20px}h1{margin:0 0 8px;font-size:22px}
.sum{font-size:32px;font-variant-numeric:tabular-nums;margin:12px 0 20px}
textarea{display:block;width:100%;padding:12px;border:1px solid #8489a3;border-radius:12px;background:none;color:inherit;font:inherit}
.said{width:fit-content;margin-inline-start:auto;padding:8px 14px;border-radius:16px;background:#e9edfa;color:#163292;overflow-wrap:anywhere}
button{display:block;width:100%;min-height:48px;margin-block-start:12px;border:0;border-radius:12px;background:#e9edfa;color:#163292;font:inherit;font-weight:500}
button:first-of-type{background:#1f47cd;color:#fff}
@media (prefers-color-scheme:dark){body{background:#111113;color:#f1f1f2}main{background:#1d1d1f}button{background:#21283e;color:#98aae8}}`;

/**
 * Every page reports its URL to the app around it whenever it is shown. First it removes the ticket, so that neither the
 * browser's history nor the report contains it.
 */
const reportAddress = `const url=new URL(location);url.searchParams.delete('ticket');if(url.href!==location.href)history.replaceState(null,'',url);
addEventListener('pageshow',()=>parent.postMessage({type:'navigation',url:location.href},'*'))`;

const headers = framedHeaders(reportAddress);

const outcomes = new Map<string, number>([
  ['paid', movementStatus.paid],
  ['pending', movementStatus.inProgress],
  ['declined', movementStatus.rejected],
  ['cancelled', movementStatus.cancelled],
]);

/** Pages of external services and of the broker's sites: payment, portal, web site, support chat. */
export function pageRoutes(routes: Routes, { clients, money, schedule, tickets, verification }: World): void {
  const show = ({ reply }: Call, title: string, body = '<p>A real broker shows its own page here.</p>', status = 200): string => {
    reply.code(status).type('text/html; charset=utf-8').headers(headers);
    return `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>${escaped(title)}</title><style>${style}</style><script>${reportAddress}</script><main><h1>${escaped(title)}</h1>${body}</main></html>`;
  };

  const showPayment = (call: Call): string => {
    const movement = money.find(call.parameter('transactionId'));
    if (!movement?.successUrl) return show(call, 'Payment not found', '', 404);
    const button = (outcome: string, text: string): string => `<button name="outcome" value="${outcome}">${text}</button>`;
    const buttons =
      button('paid', 'Pay') + button('pending', 'Pay, arrives later') + button('declined', 'Be declined') + button('cancelled', 'Cancel');
    return show(
      call,
      movement.title,
      `<p>Account ${escaped(movement.accountNumber)}</p><p class="sum">${escaped(`${movement.amount} ${movement.currency}`)}</p><form method="post">${buttons}</form>`,
    );
  };

  const pay = (call: Call): FastifyReply | string => {
    const movement = money.find(call.parameter('transactionId'));
    if (!movement?.successUrl || !movement.faultUrl) return show(call, 'Payment not found', '', 404);
    if (movement.status === movementStatus.unpaid) {
      const status = outcomes.get(call.body.oneOf('outcome', [...outcomes.keys()]));
      if (status !== undefined) money.order(movement, status);
      if (status === movementStatus.inProgress) schedule.after(30, { kind: 'movement', id: movement.id, status: movementStatus.paid });
    }
    const failed = movement.status === movementStatus.rejected || movement.status === movementStatus.cancelled;
    const back = new URL(failed ? movement.faultUrl : movement.successUrl);
    back.searchParams.set('transaction', movement.id);
    return call.reply.code(303).header('location', back.href).send();
  };

  routes.open('GET', '/pay/:transactionId', showPayment);
  routes.open('POST', '/pay/:transactionId', pay);

  // Like most payment services: forbids frames, and keeps its session in a cookie.
  const ownTab = consoleHeaders(reportAddress);
  const session = (call: Call): string => `payment=${call.parameter('transactionId')}`;
  routes.open('GET', '/outside/pay/:transactionId', (call) => {
    const page = showPayment(call);
    call.reply.headers({ ...ownTab, 'set-cookie': `${session(call)}; Path=${call.request.url}; HttpOnly; SameSite=Lax` });
    return page;
  });
  routes.open('POST', '/outside/pay/:transactionId', (call) => {
    if (call.request.headers.cookie?.split('; ').includes(session(call))) return pay(call);
    const page = show(call, 'Your session has expired', '', 403);
    call.reply.headers(ownTab);
    return page;
  });

  const ticketOf = ({ query }: Call): string => query.maybe('ticket', query.text) ?? '';
  const ticketHolder = (call: Call): Client | undefined =>
    clients.byId(tickets.clientOf(ticketOf(call), call.request.url.split('?')[0] ?? ''));

  routes.open('GET', '/portal/personal-info/payment-verification', (call) => {
    const client = ticketHolder(call);
    const action = `?ticket=${encodeURIComponent(ticketOf(call))}`;
    const form = `<p>${escaped(client?.email ?? '')}</p><form method="post" action="${action}"><button>Verify my card</button></form>`;
    return show(call, 'Payment verification', client ? form : '<p>This link has expired. Please open the page again.</p>');
  });

  routes.open('POST', '/portal/personal-info/payment-verification', (call) => {
    const client = ticketHolder(call);
    if (!client) return show(call, 'Payment verification', '<p>This link has expired. Please open the page again.</p>', 403);
    verification.start(client, 'bankCardStatus');
    return show(call, 'Payment verification', '<p>Thank you. Your card is being checked.</p>');
  });

  const fixed = [
    ['/portal/personal-info', 'Edit profile'],
    ['/site/terms-and-conditions', 'Terms and conditions'],
    ['/site/store', 'App store'],
    ['/site/mt4', 'Trading platform'],
    ['/site/lead', 'Registration'],
    ['/site/announcement/notice-on-exit-from-malaysian-markets/', 'Notice on exit from Malaysian markets'],
    ['/site/ms/announcement/notis-keluar-dari-malaysia/', 'Notis keluar dari Malaysia'],
  ] as const;
  routes.open('GET', '/portal/', (call) =>
    show(call, 'Back to the app', '<p>You can close this page and return to the app. The result is shown there.</p>'),
  );
  for (const [address, title] of fixed) routes.open('GET', address, (call) => show(call, title));

  routes.open('GET', '/portal/trading/reset-mt4-password/:kind(^(?:demo|live)$)/:number', (call) =>
    show(call, 'New trading password', `<p>Account ${escaped(call.parameter('number'))}, ${call.parameter('kind')}</p>`),
  );
  routes.open('GET', '/site/interest/:language(^(?:en|vn|th)$)/', (call) => show(call, 'Interest programme'));
  routes.open('GET', '/site/interest/:language(^(?:en|vn|th)$)/terms', (call) => show(call, 'Terms of the interest programme'));
  routes.open('GET', '/site/news/:id', (call) => show(call, `Article ${call.parameter('id')}`));
  routes.open('GET', '/outside/chat/messaging/:channel', (call) => show(call, 'Support messages'));

  const chat = '/outside/chat/customer/action/open_chat';
  const talk = (call: Call, said: string): string => {
    const name = call.query.maybe('name', call.query.text) ?? 'guest';
    const form =
      '<form method="post"><textarea name="message" aria-label="Message" rows="3" required></textarea><button>Send</button></form>';
    return show(call, 'Support chat', `<p>Hello ${escaped(name)}, how can we help you?</p>${said}${form}`);
  };
  routes.open('GET', chat, (call) => talk(call, ''));
  routes.open('POST', chat, (call) =>
    talk(call, `<p class="said">${escaped(call.body.text('message'))}</p><p>Thank you. Somebody will answer you shortly.</p>`),
  );
}
