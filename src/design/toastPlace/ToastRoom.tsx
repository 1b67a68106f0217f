import { useLayoutEffect, useRef } from 'react';
import { useValue } from '../../core/state/useHolder';
import styles from './ToastRoom.module.css';
import { toastHeight } from './toastHeight';

const scrollers = '[data-scroll-restoration-id], [data-scrolls]';

/**
 * The end of scrolled content. While a toast is shown, everything can be scrolled out from under it. Nothing moves by itself: the room
 * takes no part in the layout, and what the user has scrolled to stays when the toast has gone.
 */
export function ToastRoom() {
  const room = useRef<HTMLElement>(null);
  const size = useRef(0);
  const height = useValue(toastHeight);

  useLayoutEffect(() => {
    const element = room.current;
    const scroller = element?.closest<HTMLElement>(scrollers);
    if (!element || !scroller || (height === 0 && size.current === 0)) return;
    // Only the innermost area scrolls, and a toast inside it scrolls with the content.
    if (scroller.querySelector(`${scrollers}, [data-toast]`)) return;
    scroller.style.scrollPaddingBlockEnd = `${height}px`;
    const resize = (): void => {
      const inView = scroller.getBoundingClientRect().bottom - element.getBoundingClientRect().top;
      size.current = Math.max(height, Math.min(size.current, inView));
      element.style.setProperty('--room', `${size.current}px`);
      if (size.current === height) scroller.removeEventListener('scroll', resize);
    };
    scroller.addEventListener('scroll', resize, { passive: true });
    resize();
    return () => scroller.removeEventListener('scroll', resize);
  }, [height]);

  return <i ref={room} className={styles.room} />;
}
