import { readFileSync } from 'node:fs';
import { isoTime } from '../isoTime';
import { translated } from './translated';

interface Article {
  readonly title: string;
  readonly excerpt: string;
  /** Subject of its picture. */
  readonly motif: string;
  readonly content: string;
}

interface Post extends Article {
  readonly id: number;
  readonly typeId: number;
  readonly time: number;
}

const hour = 3_600_000;

export const postTypesJson = (language: string): object[] =>
  ['Market News', 'Market Outlook', 'Education'].map((name, i) => ({ id: i + 1, name: translated(name, language), sortOrder: i + 1 }));

/** Each further language adds 1000 to the ids of its posts, in this order. */
export const newsLanguages = ['en', 'ar', 'es', 'id', 'ko', 'ms', 'pt', 'th', 'tr', 'vi', 'zh-hans', 'zh-hant'];

const article = (file: string, motif: string, title: string, excerpt: string): Article => ({
  title,
  excerpt,
  motif,
  content: readFileSync(new URL(`../articles/${file}.html`, import.meta.url), 'utf8'),
});

const news = [
  article('dollar', 'dollar', 'Dollar steady before jobs data', 'Traders wait for Friday.'),
  article('gold', 'gold', 'Gold holds near its high', 'Lower yields support the metal.'),
  article('shares', 'shares', 'Shares open higher in Europe', 'Banks and carmakers lead.'),
  article('oil', 'oil', 'Oil falls on larger stocks', 'More crude in storage than expected.'),
  article('yen', 'yen', 'Yen gains after rate remarks', 'The central bank keeps its door open.'),
  article('bitcoin', 'bitcoin', 'Bitcoin moves sideways', 'Trading is thin this week.'),
];
const outlooks = [
  article('outlook-euro', 'euro', 'EUR/USD: range holds for now', 'Support and resistance for the day.'),
  article('outlook-gold', 'gold', 'Gold: buyers stay in charge', 'What the charts say this morning.'),
  article('outlook-shares', 'shares', 'US 500: pause after the rise', 'Levels to watch today.'),
];
const lessons = [
  article('lesson-margin', 'chart', 'What is a margin call?', 'How margin works, with an example.'),
  article('lesson-orders', 'candles', 'Stop loss and take profit', 'Two orders that work while you sleep.'),
  article('lesson-candles', 'candles', 'Reading a candle chart', 'Open, high, low and close.'),
];

function series(typeId: number, newestId: number, count: number, hours: number, articles: readonly Article[], now: number): Post[] {
  return Array.from({ length: count }, (_, i) => ({
    ...(articles[i % articles.length] as Article),
    id: newestId - i,
    typeId,
    time: now - (hours * i + 2) * hour,
  }));
}

/** All English posts, newest first in each category. */
export function posts(now: number): Post[] {
  const hourStart = Math.floor(now / hour) * hour;
  return [
    ...series(1, 812, 34, 6, news, hourStart),
    ...series(2, 612, 12, 24, outlooks, hourStart),
    ...series(3, 403, 3, 24 * 7, lessons, hourStart),
  ];
}

export function postJson(post: Post, language: string, origin: string, withContent: boolean): object {
  const place = newsLanguages.indexOf(language);
  const pictures = [
    [300, 200, '18 KB'],
    [800, 533, '96 KB'],
  ] as const;
  const hasPicture = post.id !== 811;
  const title = post.id === 812 ? `${post.title} &amp; Friday&#8217;s report` : post.title;
  return {
    id: post.id + 1000 * place,
    postTypeId: post.typeId,
    createTime: isoTime(post.time),
    modifyTime: isoTime(post.time + hour / 6),
    ...(hasPicture && { url: `${origin}/site/news/${post.id + 1000 * place}` }),
    title: place === 0 ? title : `[${language}] ${title}`,
    excerpt: post.excerpt,
    content: withContent ? contentOf(post, origin) : null,
    media: hasPicture
      ? pictures.map(([width, height, size], i) => ({
          id: i + 1,
          url: `${origin}/static-content/news/${post.motif}-${post.id}-${width}.svg`,
          mimeType: 'image/svg+xml',
          size,
          width,
          height,
        }))
      : [],
  };
}

/** What editors' tools produce, and what an attacker might: only in one article. */
const oddities = `<p></p><p>&nbsp;</p>
<div class="article__section--body">Key levels: 1.0800 and 1.0920.</div>
<p>New jobs in the United States <img src="/static-content/news/dollar-1-24.svg" width="24" height="16" alt=""> since autumn:</p>
<table><tr>${cells('th', (i) => `Week ${i + 1}`)}</tr><tr>${cells('td', (i) => `${175 + 7 * i},000 jobs`)}</tr></table>
<div class="elementor-widget-container">Subscribe to our newsletter</div>
<p><img src="/static-content/news/dollar-1-24.svg" width="1" height="1"></p>
<img src="/static-content/news/dollar-3-300.svg" width="200" height="300">
<script>window.hacked = 1</script>
<img src="/static-content/news/missing.svg" onerror="window.hacked=1">
<p>More on <a href="/site/news/811">gold</a>, by <a href="https://example.com/calendar">calendar</a>, or
<a href="mailto:news@example.com">write to us</a>. <a href="javascript:window.hacked=1">Read all reports</a>.</p>`;

function cells(tag: 'td' | 'th', text: (i: number) => string): string {
  return Array.from({ length: 9 }, (_, i) => `<${tag}>${text(i)}</${tag}>`).join('');
}

/** Relative addresses in the article with the oddities, absolute ones in all others. */
const contentOf = ({ id, content }: Post, origin: string): string =>
  id === 812 ? content + oddities : content.replaceAll('="/', `="${origin}/`);
