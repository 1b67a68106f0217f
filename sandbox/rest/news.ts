import { Failure } from '../http/failure';
import { page } from '../http/page';
import type { Routes } from '../http/routes';
import type { World } from '../world';
import { newsLanguages, postJson, posts, postTypesJson } from './newsPosts';

export function newsRoutes(routes: Routes, { clock }: World): void {
  const all = posts(clock.now());

  routes.device('GET', '/api/news/v1/post-types', ({ query }) => postTypesJson(query.oneOf('Language', newsLanguages)));

  routes.device('GET', '/api/news/v1/posts', ({ query, origin }) => {
    const [typeId, language] = [query.integer('TypeId'), query.oneOf('Language', newsLanguages)];
    const chosen = all.filter((post) => post.typeId === typeId);
    const { result } = page(chosen, query, { number: 'Page', size: 'PageSize', usualSize: 10 });
    return result.map((post) => postJson(post, language, origin, false));
  });

  routes.device('GET', '/api/news/v1/posts/:id', (call) => {
    const id = Number(call.parameter('id'));
    const language = newsLanguages[Math.floor(id / 1000)];
    const post = all.find((each) => each.id === id % 1000);
    if (!language || !post) throw new Failure(404);
    return postJson(post, language, call.origin, true);
  });
}
