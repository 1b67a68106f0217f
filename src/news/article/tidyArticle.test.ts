// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { tidyArticle } from './tidyArticle';

it.each([
  ['<p>a</p><br><br/><p>b</p>', '<p>a</p><p>b</p>'],
  ['a<br><br><p>b</p>', 'a<br><p>b</p>'],
  ['<p>&nbsp; </p>', '<br>'],
  ['<p>a</p><p><br></p><p>b</p>', '<p>a</p><p>b</p>'],
  [
    'x<br>y<br>&nbsp;<br/><br><b>z</b><br><br><div>a</div><br><br><div>b</div>',
    'x<br>y<br>&nbsp;<br><b>z</b><br><div>a</div><br><div>b</div>',
  ],
  ['<p><img></p>', '<p><img></p>'],
  [
    '<table width="9"><tbody><tr><td width="120" style="width:120px;color:red">a</td></tr></tbody></table>',
    '<table width="9"><tbody><tr><td style="color: red;">a</td></tr></tbody></table>',
  ],
  [
    '<table><tbody><tr><th style="border-width:1px;width:9px">a</th></tr></tbody></table>',
    '<table><tbody><tr><th style="border-width: 1px;">a</th></tr></tbody></table>',
  ],
  [
    '<a href="/b?c#d">b</a><a href="#d">d</a><a href="mailto:e@f.com">e</a><img src="../g.png"><img src="//h.com/i.png">',
    '<a href="https://a.com/b?c#d">b</a><a href="#d">d</a><a href="mailto:e@f.com">e</a><img src="https://a.com/g.png"><img src="https://h.com/i.png">',
  ],
])('sanitises %s', (html, expected) => {
  const article = document.createElement('article');
  article.innerHTML = html;
  tidyArticle(article, 'https://a.com/news/1');
  expect(article.innerHTML).toBe(expected);
});
