import { useCallback, useEffect, useState } from 'react';
import { HttpClient } from '../backend/http/httpClient';
import { useService } from '../core/services';
import { useIsMounted } from '../core/state/useIsMounted';
import { toasts } from '../design/feedback/toasts';
import { TaggedText } from '../design/text/TaggedText';
import { findWebPage, openWebPage } from './webPages';

/** A text with a link to the broker's terms. The address is prefetched, so that a real link opens at once, also in a new tab. */
export function TermsText({ text }: { readonly text: string }) {
  const client = useService(HttpClient);
  const [address, setAddress] = useState<string>();
  const find = useCallback(() => findWebPage(client, 'content', 'terms-and-conditions'), [client]);
  const isMounted = useIsMounted();
  const open = async (): Promise<void> => {
    try {
      const found = await find();
      if (isMounted.current) openWebPage(found);
    } catch (error) {
      if (isMounted.current) toasts.fail(error);
    }
  };
  // A failed prefetch is ignored: a press tries again and reports the error.
  useEffect(() => void find().then(setAddress, () => undefined), [find]);
  return <TaggedText text={address ? text.replace(/<link\b[^>]*>/, () => `<link href="${address}">`) : text} onLink={open} />;
}
