import { useCallback, useEffect, useState } from 'react';
import { HttpClient } from '../backend/http/httpClient';
import { useService } from '../core/services';
import { toasts } from '../design/feedback/toasts';
import { TaggedText } from '../design/text/TaggedText';
import { findWebPage, openWebPage } from './webPages';

/** A text whose link leads to the broker's terms. Their address is asked for ahead: a true link opens at once, as the person likes. */
export function TermsText({ text }: { readonly text: string }) {
  const client = useService(HttpClient);
  const [address, setAddress] = useState<string>();
  const find = useCallback(() => findWebPage(client, 'content', 'terms-and-conditions'), [client]);
  // Nobody has asked for them yet: the tap tells of a failure.
  useEffect(() => void find().then(setAddress, () => undefined), [find]);
  return (
    <TaggedText
      text={address ? text.replace(/<link\b[^>]*>/, () => `<link href="${address}">`) : text}
      onLink={() => find().then(openWebPage).catch(toasts.fail)}
    />
  );
}
