import { RouterProvider } from '@tanstack/react-router';
import { Activity, type ComponentType, useEffect, useRef, useState } from 'react';
import { Connectivity } from '../backend/http/connectivity';
import { fetchCode } from '../core/async/fetchCode';
import type { Container } from '../core/container';
import { routes } from '../core/routing/routes';
import { Services } from '../core/services';
import { useValue } from '../core/state/useHolder';
import { FailureDetails } from '../design/feedback/failureDetails';
import { Strip } from '../design/feedback/Strip';
import { toasts } from '../design/feedback/toasts';
import { BusyHost } from '../design/page/BusyOverlay';
import { scrollFromBeside } from '../design/page/scrollFromBeside';
import { followTextSize } from '../design/theme/followTextSize';
import { followScreenSize } from '../design/theme/screenSize';
import { continueNumbers } from '../design/typing/continueNumbers';
import { directionOf, localeLanguageTag } from '../l10n/locale';
import { Texts } from '../l10n/texts';
import { TextsProvider, useTexts } from '../l10n/useTexts';
import { keepOnDevice } from '../platform/keepOnDevice';
import { whenIdle } from '../platform/whenIdle';
import { Messages } from './Messages';
import type { AppNavigation } from './navigation/appNavigation';
import { PageWait } from './PageWait';
import styles from './Root.module.css';
import type { AppRouter } from './router/buildAppRouter';
import { pages } from './router/pages';

interface Props {
  readonly container: Container;
  readonly router: AppRouter;
  readonly navigation: AppNavigation;
}

/** Everything around the pages. */
export function Root({ container, router, navigation }: Props) {
  return (
    <Services container={container}>
      <TextsProvider texts={container.get(Texts)}>
        <FailureDetails value={(error, retry) => navigation.push(routes.error.location(), { error, onAction: retry })}>
          <Frame container={container} router={router} navigation={navigation} />
        </FailureDetails>
      </TextsProvider>
    </Services>
  );
}

function Frame({ container, router, navigation }: Props) {
  const frame = useRef<HTMLDivElement>(null);
  const { message, locale } = useTexts();
  const outage = useValue(container.get(Connectivity).outage);
  const overlay = useValue(navigation.overlays.top);
  const covered = useValue(navigation.overlays.covered)?.name;
  const details = useValue(navigation.overlays.details);

  useEffect(() => {
    void keepOnDevice();
    whenIdle()
      .then(() => import('../design/page/preventPullToReload'))
      .then(({ preventPullToReload }) => preventPullToReload())
      .catch(() => undefined);
    return frame.current ? followScreenSize(frame.current) : undefined;
  }, []);

  useEffect(() => (frame.current ? scrollFromBeside(frame.current) : undefined), []);
  useEffect(followTextSize, []);
  useEffect(continueNumbers, []);

  useEffect(() => {
    const root = document.documentElement;
    root.lang = localeLanguageTag(locale);
    root.dir = directionOf(locale);
  }, [locale]);

  return (
    <div ref={frame} className={styles.frame}>
      <PageWait router={router} />
      {/* The second line says to try again later, which the app does by itself. */}
      {outage && <Strip tone="error">{message(outage).split('\n')[0]}</Strip>}
      <div className={styles.pages}>
        <RouterProvider router={router} />
      </div>
      {details !== undefined && <Overlay name="error" extra={details} navigation={navigation} />}
      {[...new Set([covered, overlay])].map(
        (name) =>
          name && (
            <Activity key={name} mode={name === overlay ? 'visible' : 'hidden'}>
              <Overlay name={name} navigation={navigation} />
            </Activity>
          ),
      )}
      <BusyHost />
      <Messages router={router} />
    </div>
  );
}

interface OverlayProps extends Pick<Props, 'navigation'> {
  readonly name: 'changeLanguage' | 'chat' | 'error';
  readonly extra?: unknown;
}

/** If its code cannot be loaded, the page below stays. */
function Overlay({ name, extra, navigation }: OverlayProps) {
  const [Page, setPage] = useState<ComponentType<{ readonly extra?: unknown }>>();
  useEffect(() => {
    fetchCode(pages[name].load).then(
      (page) => setPage(() => page),
      (error: unknown) => {
        navigation.overlays.close();
        toasts.fail(error);
      },
    );
  }, [name, navigation]);
  return Page && <Page extra={extra} />;
}
