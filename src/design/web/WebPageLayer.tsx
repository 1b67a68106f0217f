import { urlOf } from '../../core/routing/urlOf';
import { PageLayer } from '../layers/PageLayer';
import { WebPage, type WebPageProps } from './WebPage';

/** An external page in a layer. Closed without `page`. */
export function WebPageLayer({ page, onGone }: { readonly page: WebPageProps | undefined; readonly onGone?: () => void }) {
  return (
    <PageLayer isOpen={page !== undefined} onClose={() => page?.onEnd(false)} onGone={onGone} label={page && urlOf(page.url)?.host}>
      {page && <WebPage key={page.url} {...page} />}
    </PageLayer>
  );
}
