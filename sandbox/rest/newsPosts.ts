import { isoTime } from '../isoTime';

interface Post {
  readonly id: number;
  readonly typeId: number;
  readonly time: number;
  readonly title: string;
  readonly excerpt: string;
}

const hour = 3_600_000;

export const postTypes = [
  { id: 1, name: 'Market News', sortOrder: 1 },
  { id: 2, name: 'Market Outlook', sortOrder: 2 },
  { id: 3, name: 'Education', sortOrder: 3 },
];

/** Each further language adds 1000 to the ids of its posts, in this order. */
export const newsLanguages = ['en', 'ar', 'es', 'id', 'ko', 'ms', 'pt', 'th', 'tr', 'vi', 'zh-hans', 'zh-hant'];

const news = [
  ['Dollar steady before jobs data', 'Traders wait for Friday.'],
  ['Gold holds near its high', 'Lower yields support the metal.'],
  ['Shares open higher in Europe', 'Banks and carmakers lead.'],
  ['Oil falls on larger stocks', 'More crude in storage than expected.'],
  ['Yen gains after rate remarks', 'The central bank keeps its door open.'],
  ['Bitcoin moves sideways', 'Trading is thin this week.'],
] as const;
const outlooks = [
  ['EUR/USD: range holds for now', 'Support and resistance for the day.'],
  ['Gold: buyers stay in charge', 'What the charts say this morning.'],
  ['US 500: pause after the rise', 'Levels to watch today.'],
] as const;
const lessons = [
  ['What is a margin call?', 'How margin works, with an example.'],
  ['Stop loss and take profit', 'Two orders that work while you sleep.'],
  ['Reading a candle chart', 'Open, high, low and close.'],
] as const;

function series(
  typeId: number,
  newestId: number,
  count: number,
  hours: number,
  texts: readonly (readonly [string, string])[],
  now: number,
): Post[] {
  return Array.from({ length: count }, (_, i) => {
    const [title, excerpt] = texts[i % texts.length] ?? ['', ''];
    return { id: newestId - i, typeId, time: now - (hours * i + 2) * hour, title, excerpt };
  });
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
          url: `${origin}/static-content/news/${post.id}-${width}.svg`,
          mimeType: 'image/svg+xml',
          size,
          width,
          height,
        }))
      : [],
  };
}

function contentOf({ id, title, excerpt }: Post, origin: string): string {
  const picture = (width: number): string => `${origin}/static-content/news/${id}-${width}.svg`;
  const plain = `<p>${excerpt}</p><p>${title}. The market has priced in much of it, so the next move depends on what comes as a surprise.</p>`;
  if (id !== 812) return plain;
  const cells = (tag: 'td' | 'th', text: (i: number) => string): string =>
    Array.from({ length: 9 }, (_, i) => `<${tag}>${text(i)}</${tag}>`).join('');
  return `${plain}
<p></p><p>&nbsp;</p>
<img src="${picture(800)}" alt="Dollar index, last five days">
<p>The index has moved little.</p>
<img src="${picture(300)}">
<div class="article__section--body">Key levels: 1.0800 and 1.0920.</div>
<table><tr>${cells('th', (i) => `Week ${i + 1}`)}</tr><tr>${cells('td', (i) => `${(175 + 7 * i) * 1000} jobs`)}</tr></table>
<div class="elementor-widget-container">Subscribe to our newsletter</div>
<p></p>
<p>More on <a href="${origin}/site/news/811">gold</a>, by <a href="https://example.com/calendar">calendar</a>, or
<a href="mailto:news@example.com">write to us</a>. <a href="javascript:window.hacked=1">Do not click</a>.</p>
<script>window.hacked = 1</script>
<img src="${origin}/static-content/news/missing.svg" onerror="window.hacked=1">`;
}
