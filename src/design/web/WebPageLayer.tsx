import { urlOf } from '../../core/routing/urlOf';
import { PageLayer } from '../layers/PageLayer';
import { WebPage, type WebPageProps } from './WebPage';

/** A page of the web over the present one. Without a page nothing is there. */
export function WebPageLayer({ page, onGone }: { readonly page: WebPageProps | undefined; readonly onGone?: () => void }) {
  return (
    <PageLayer isOpen={page !== undefined} onClose={() => page?.onEnd(false)} onGone={onGone} label={page && urlOf(page.url)?.host}>
      {page && <WebPage key={page.url} {...page} />}
    </PageLayer>
  );
}
