/*
 * Puts the groups of specimens on one scrollable page, adds the caller's own as children, and ends
 * with the icons and the type styles. The two buttons in the header switch theme and reading
 * direction. Both are state of this page, but an effect writes them to the root element of the
 * document, so they reach the whole document and not just this subtree. Pulling down only waits
 * for 1.5 seconds, to show the refresh indicator at work.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { delay } from '../../core/async/delay';
import { keysOf } from '../../core/keysOf';
import { IconButton } from '../controls/IconButton';
import { PullToRefresh } from '../feedback/PullToRefresh';
import { Icon } from '../icons/Icon';
import { Illustration } from '../icons/Illustration';
import { Logo } from '../icons/Logo';
import { shapes } from '../icons/shapes';
import { Screen } from '../page/Screen';
import { ButtonSpecimens } from './ButtonSpecimens';
import { ChoiceSpecimens } from './ChoiceSpecimens';
import { FeedbackSpecimens } from './FeedbackSpecimens';
import { FieldSpecimens } from './FieldSpecimens';
import styles from './GalleryPage.module.css';
import { Specimens } from './Specimens';
import { SurfaceSpecimens } from './SurfaceSpecimens';

/**
 * Each word completes the name of a CSS custom property: 'title-1' is drawn with
 * var(--type-title-1). A word without such a property raises no error; its sample just inherits
 * the surrounding font.
 */
const types = 'figure display title-1 title-2 title-3 bar heading large name strong label body caption note mark small tiny'.split(' ');
/**
 * Taken from the shapes themselves, so a new icon appears here without a change to this page.
 */
const icons = keysOf(shapes);

/** All shared controls in their states, followed by those of features. `?theme=dark&dir=rtl` sets theme and direction. */
export function GalleryPage({ children }: { readonly children?: ReactNode }) {
  // Matters for the first render only, because useState ignores its argument later. The buttons do
  // not write back to the address, so a reload returns to what the query says.
  const query = new URLSearchParams(location.search);
  const [isDark, setDark] = useState(query.get('theme') === 'dark');
  const [isTurned, setTurned] = useState(query.get('dir') === 'rtl');

  // The old direction is read before it is overwritten. React runs the cleanup before the effect
  // runs again, so after a switch from ltr to rtl the effect reads the page's original direction
  // once more, not the 'ltr' it had set itself. Leaving the page then puts back the original.
  useEffect(() => {
    const root = document.documentElement;
    const { dir } = root;
    const theme = root.dataset.theme;
    root.dataset.theme = isDark ? 'dark' : 'light';
    root.dir = isTurned ? 'rtl' : 'ltr';
    return () => {
      root.dir = dir;
      if (theme) root.dataset.theme = theme;
    };
  }, [isDark, isTurned]);

  return (
    <Screen
      title="Controls"
      actions={
        <>
          <IconButton icon="swap" label="Reading direction" isPressed={isTurned} onPress={() => setTurned(!isTurned)} />
          <IconButton icon={isDark ? 'sun' : 'moon'} label="Dark" isPressed={isDark} onPress={() => setDark(!isDark)} />
        </>
      }
    >
      <PullToRefresh onRefresh={() => delay(1500)}>
        <ButtonSpecimens />
        <FieldSpecimens />
        <ChoiceSpecimens />
        <SurfaceSpecimens />
        <FeedbackSpecimens />
        {children}
        <Specimens title="Icons">
          <div className={styles.line}>
            <Logo />
            <Logo isShort />
          </div>
          <div className={styles.icons}>
            {icons.map((name) => (
              <figure key={name}>
                <Icon name={name} />
                <figcaption>{name}</figcaption>
              </figure>
            ))}
          </div>
          <div className={styles.line}>
            <Illustration icon="check" tone="up" />
            <Illustration icon="shield" />
            <Illustration icon="clock" tone="warn" />
          </div>
        </Specimens>
        <Specimens title="Type">
          <div className={styles.types}>
            {types.map((type) => (
              <p key={type} style={{ font: `var(--type-${type})` }}>
                {type} 1,234.56
              </p>
            ))}
          </div>
        </Specimens>
      </PullToRefresh>
    </Screen>
  );
}
