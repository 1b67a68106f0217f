/** Sends the buttons' and forms' requests and refreshes the lists. */
export const consoleScript = `
const said = document.getElementById('said');
let clearing;
function say(text, bad) {
  said.textContent = text;
  said.className = bad ? 'bad' : '';
  clearTimeout(clearing);
  clearing = setTimeout(() => (said.textContent = ''), 4000);
}
async function refresh() {
  const page = new DOMParser().parseFromString(await (await fetch('/sandbox/')).text(), 'text/html');
  for (const fresh of page.querySelectorAll('[data-live]')) {
    const old = document.getElementById(fresh.id);
    if (old.innerHTML === fresh.innerHTML || old.contains(document.activeElement)) continue;
    const top = old.scrollTop;
    const unfolded = [...old.querySelectorAll('details')].map((each) => each.open);
    old.innerHTML = fresh.innerHTML;
    old.querySelectorAll('details').forEach((each, i) => (each.open = unfolded[i] ?? false));
    old.scrollTop = top;
  }
}
async function send(url, method, body) {
  try {
    const reply = await fetch(url, { method, headers: { 'content-type': 'application/json' }, body: method === 'DELETE' ? undefined : body });
    const answer = await reply.json();
    say(reply.ok ? 'Done' : answer.message, !reply.ok);
  } catch {
    say('The sandbox does not answer.', true);
  }
  document.activeElement?.blur();
  refresh().catch(() => {});
}
addEventListener('click', ({ target }) => {
  const button = target.closest('button[data-url]');
  if (button) send(button.dataset.url, button.dataset.method, button.dataset.body);
});
addEventListener('submit', (event) => {
  event.preventDefault();
  const form = event.target;
  const body = {};
  let url = form.dataset.url;
  let text;
  for (const field of form.elements) {
    if (!field.name) continue;
    if (url.includes('{' + field.name + '}')) url = url.replace('{' + field.name + '}', encodeURIComponent(field.value));
    else if (field.name === 'json') text = field.value;
    else if (field.value !== '') body[field.name] = field.type === 'number' ? Number(field.value) : field.value;
  }
  send(url, 'POST', text ?? JSON.stringify(body));
});
setInterval(() => document.hidden || refresh().catch(() => {}), 3000);`;
