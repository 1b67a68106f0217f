import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { linkTarget } from './linkTarget';
import { TaggedText } from './TaggedText';

const html = (text: string): string =>
  renderToStaticMarkup(<TaggedText text={text} onLink={() => undefined} />)
    .replace(/ (class|type|target|rel)="[^"]*"/g, '')
    .replace(/^<span>|<\/span>$/g, '');

test.each([
  ['At least <b>$200</b>', 'At least <b>$200</b>'],
  ['a\\nb<br>c<br/>d<br />e', 'a\nb\nc\nd\ne'],
  ['<r>no</r> <c>yes</c>', '<span>no</span> <span>yes</span>'],
  ['5 < 6 & "so" &amp; on', '5 &lt; 6 &amp; &quot;so&quot; &amp; on'],
  ['<b>open', '<b>open</b>'],
  ['<b><c>x</b>y</c>', '<b><span>x</span></b>y'],
  ['<img src=x onerror="alert(1)"><script>alert(2)</script>', 'alert(2)'],
  ['&lt;b&gt;plain&lt;/b&gt;', '&lt;b&gt;plain&lt;/b&gt;'],
  ['<link href="https://a.example/?x=1&amp;y=2">web</link>', '<a href="https://a.example/?x=1&amp;y=2">web</a>'],
  ["<link class='x' href='/chat'>app</link>", '<button>app</button>'],
  ['<link>own</link>', '<button>own</button>'],
  ['<link href="javascript:alert(1)">bad</link>', '<span>bad</span>'],
])('%s', (text, expected) => {
  expect(html(text)).toBe(expected);
});

test.each([
  ['https://a.example', 'outside'],
  ['mailto:help@a.example', 'outside'],
  ['tel:+4420', 'outside'],
  ['/trading-accounts?x=1', 'inside'],
  ['//a.example/x', 'outside'],
  ['java\nscript:alert(1)', undefined],
  [' JavaScript:alert(1)', undefined],
  ['data:text/html,x', undefined],
  ['intent://x', undefined],
  ['somewhere', undefined],
])('%j leads %s', (href, kind) => {
  expect(linkTarget(href)?.kind).toBe(kind);
});
