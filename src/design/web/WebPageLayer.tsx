import { useRef } from 'react';
import { urlOf } from '../../core/routing/urlOf';
import { PageLayer } from '../layers/PageLayer';
import type { FramePageProps } from './useFramePage';
import { WebPage, type WebPageHandle } from './WebPage';

/** An external page in a layer. Closed without `page`. */
export function WebPageLayer({ page, onGone }: { readonly page: FramePageProps | undefined; readonly onGone?: () => void }) {
  const content = useRef<WebPageHandle>(null);
  return (
    <PageLayer
      isStill
      isOpen={page !== undefined}
      onClose={() => content.current?.close()}
      onGone={onGone}
      label={page && urlOf(page.url)?.host}
    >
      {page && <WebPage ref={content} key={page.url} {...page} />}
    </PageLayer>
  );
}
