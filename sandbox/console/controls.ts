import { escaped } from '../http/html';

/** A button that sends one JSON request. */
export function button(text: string, url: string, body: object = {}, method: 'POST' | 'DELETE' = 'POST'): string {
  return `<button type="button" data-url="${escaped(url)}" data-method="${method}" data-body="${escaped(JSON.stringify(body))}">${escaped(text)}</button>`;
}

/** Fields sent as one JSON object; `{name}` in the URL is replaced by that field's value. */
export function form(url: string, text: string, ...fields: readonly string[]): string {
  return `<form data-url="${escaped(url)}">${fields.join('')}<button>${escaped(text)}</button></form>`;
}

export function input(name: string, label: string, type: 'text' | 'number' = 'text', value = ''): string {
  const step = type === 'number' ? ' step="any"' : '';
  return `<label>${escaped(label)}<input name="${name}" type="${type}"${step} value="${escaped(value)}"></label>`;
}

export function select(name: string, label: string, options: readonly (readonly [value: string, text: string])[]): string {
  const list = options.map(([value, text]) => `<option value="${escaped(value)}">${escaped(text)}</option>`).join('');
  return `<label>${escaped(label)}<select name="${name}">${list}</select></label>`;
}

export function section(id: string, title: string, body: string): string {
  return `<section id="${id}"><h2>${escaped(title)}</h2>${body}</section>`;
}

const fewButtons = 3;

export function row(title: string, details: string, ...buttons: readonly string[]): string {
  const shown = buttons.filter((each) => each !== '');
  const all = `<p>${shown.join('')}</p>`;
  const controls = shown.length > fewButtons ? `<details><summary>Change</summary>${all}</details>` : all;
  return `<li><div><b>${escaped(title)}</b><span>${escaped(details)}</span></div>${controls}</li>`;
}
