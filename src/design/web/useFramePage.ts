import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { delay } from '../../core/async/delay';
import { isWebAddress } from '../../core/routing/isWebAddress';
import { urlOf } from '../../core/routing/urlOf';
import { leadsTo } from './leadsTo';
import { rateLimit } from './rateLimit';
import { useFrameHistory } from './useFrameHistory';

export interface FramePageProps {
  /** Only http(s). Other addresses show an error. */
  readonly url: string;
  /** Reaching one of these addresses ends the page. Empty ones are ignored. */
  readonly successUrl?: string | undefined;
  readonly faultUrl?: string | undefined;
  /** Called once, with whether `successUrl` was reached. Nothing else that an external page reports can be trusted. */
  readonly onEnd: (isReached: boolean) => void;
  /** Whether the internet is reachable: a frame does not report that its page failed to load. */
  readonly canReach: () => Promise<boolean>;
  /** The back button first goes back within the external pages. Otherwise it closes them. */
  readonly canGoBack?: boolean | undefined;
  /** For services that check the user's identity. Browsers do not ask again if the user has allowed the camera to the app. */
  readonly usesCamera?: boolean | undefined;
}

/** `slow`: still loading. `silent`: loaded, but without a report of its address; it may be the browser's own error page. */
type Phase = 'loading' | 'slow' | 'shown' | 'silent' | 'failed' | 'ended';

interface FramePage {
  readonly frame: RefObject<HTMLIFrameElement | null>;
  readonly phase: Phase;
  /** Origin of the displayed page, if known. */
  readonly shown: URL | undefined;
  /** Key of the frame: another one loads the page again. */
  readonly attempt: number;
  readonly onLoad: () => Promise<void>;
  readonly retry: () => void;
  readonly end: (isReached: boolean) => Promise<void>;
}

const slowLoad = 8000;
const longestLoad = 45_000;
/** Pages report their address within this time before or after the frame's `load`. */
const reportDelay = 1500;
/** Per second. More would freeze the app. */
const maxMessages = 500;

function isInside(source: MessageEventSource | null, frame: Window | null | undefined): boolean {
  for (let each = source as Window | null; each && frame; each = each.parent === each ? null : each.parent) if (each === frame) return true;
  return false;
}

/** Follows the external pages in a frame, as far as they report where they are. */
export function useFramePage({ url, successUrl = '', faultUrl = '', onEnd, canReach, canGoBack = false }: FramePageProps): FramePage {
  const start = isWebAddress(url) ? urlOf(url) : undefined;
  const [phase, setPhase] = useState<Phase>(start ? 'loading' : 'failed');
  const [attempt, setAttempt] = useState(0);
  const [shown, setShown] = useState(start);
  const [mayReceive, setMayReceive] = useState(() => rateLimit(maxMessages, 1000));
  const frame = useRef<HTMLIFrameElement>(null);
  const isEnded = useRef(false);
  const loads = useRef(0);
  /** Number of the first load after a start or retry. Later ones are pages that the frame has navigated to. */
  const firstLoad = useRef(1);
  const reportedAt = useRef(Number.NEGATIVE_INFINITY);

  // Synchronous, because a flood of events would keep React from rendering.
  const fail = (): void => flushSync(() => setPhase('failed'));
  const frameHistory = useFrameHistory({ canGoBack, onFlood: fail });

  const end = async (isReached: boolean): Promise<void> => {
    if (isEnded.current) return;
    isEnded.current = true;
    flushSync(() => setPhase('ended'));
    await frameHistory.close();
    onEnd(isReached);
  };

  const receive = useEffectEvent(({ source, origin, data }: MessageEvent) => {
    // Messages of a removed frame still arrive after a flood.
    if (!isInside(source, frame.current?.contentWindow)) return;
    if (!mayReceive()) {
      fail();
      return;
    }
    if (source !== frame.current?.contentWindow || data?.type !== 'navigation' || !isWebAddress(String(data.url))) return;
    reportedAt.current = performance.now();
    frameHistory.check();
    // The browser vouches for `origin`, but hides it if the page has no storage of its own. Any such page could claim to be a bank, and
    // among pages that did not begin at the broker, also the broker.
    const reported = urlOf(origin === 'null' ? data.url : origin);
    const isOwn = [start?.origin, reported?.origin].every((each) => each === location.origin);
    setShown(origin === 'null' && !isOwn ? undefined : reported);
    setPhase('shown');
    if (leadsTo(data.url, successUrl, url)) void end(true);
    else if (leadsTo(data.url, faultUrl, url)) void end(false);
  });
  useEffect(() => {
    const listen = (event: MessageEvent): void => receive(event);
    addEventListener('message', listen);
    return () => removeEventListener('message', listen);
  }, []);

  const isLoading = phase === 'loading' || phase === 'slow';
  useEffect(() => {
    if (!isLoading) return;
    const timers = [setTimeout(() => setPhase('slow'), slowLoad), setTimeout(() => setPhase('failed'), longestLoad)];
    return () => timers.forEach(clearTimeout);
  }, [isLoading]);

  const onLoad = async (): Promise<void> => {
    const loadedAt = performance.now();
    const load = ++loads.current;
    setPhase('shown');
    frameHistory.check();
    await delay(reportDelay);
    const isCurrent = (): boolean => load === loads.current && !isEnded.current;
    if (!isCurrent() || reportedAt.current > loadedAt - reportDelay) return;
    // Only the broker's own pages are known to report their address.
    const isFirst = load === firstLoad.current;
    const isReportDue = isFirst && [location.origin, urlOf(successUrl)?.origin].includes(start?.origin);
    const isFailed = isReportDue || !(await canReach());
    if (!isCurrent()) return;
    if (!isFirst) setShown(undefined);
    setPhase(isFailed ? 'failed' : 'silent');
  };

  const retry = (): void => {
    // Cancels the check of the previous load.
    firstLoad.current = ++loads.current + 1;
    setMayReceive(() => rateLimit(maxMessages, 1000));
    setShown(start);
    setPhase('loading');
    setAttempt(attempt + 1);
  };

  return { frame, phase, shown, attempt, onLoad, retry, end };
}
