import { type TouchEvent, useEffect, useRef, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { Logo } from '../icons/Logo';
import styles from './MessageCard.module.css';

interface Props {
  readonly title: string;
  readonly text: string;
  /** Address of a picture; by default the brand's letter. */
  readonly image?: string | undefined;
  readonly onPress: () => unknown;
  readonly onClose: () => unknown;
}

const farEnough = 48;
/** Milliseconds that suffice to see what the message is about. */
const seen = 2500;
const uses = ['pointerdown', 'input'] as const;

/** A push message, shown over any page. It closes when it is swiped away and when the user goes on using the page. */
export function MessageCard({ title, text, image, onPress, onClose }: Props) {
  const { t } = useTexts();
  const [hasPicture, setPicture] = useState(image !== undefined);
  const from = useRef({ x: 0, y: 0 });
  const card = useRef<HTMLElement>(null);

  useEffect(() => {
    const arrival = Date.now();
    let leaving: ReturnType<typeof setTimeout> | undefined;
    const giveWay = ({ target }: Event): void => {
      if (target instanceof Node && card.current?.contains(target)) return;
      leaving ??= setTimeout(onClose, arrival + seen - Date.now());
    };
    for (const type of uses) addEventListener(type, giveWay, { capture: true });
    return () => {
      clearTimeout(leaving);
      for (const type of uses) removeEventListener(type, giveWay, { capture: true });
    };
  }, [onClose]);

  const wayOf = ({ changedTouches: { 0: touch } }: TouchEvent): readonly [number, number] => {
    const [x, y] = [(touch?.clientX ?? 0) - from.current.x, Math.min(0, (touch?.clientY ?? 0) - from.current.y)];
    return Math.abs(x) > Math.abs(y) ? [x, 0] : [0, y];
  };

  return (
    <article
      ref={card}
      className={styles.card}
      onTouchStart={({ touches: { 0: touch } }) => {
        from.current = { x: touch?.clientX ?? 0, y: touch?.clientY ?? 0 };
      }}
      onTouchMove={(event) => {
        const [x, y] = wayOf(event);
        event.currentTarget.style.translate = `${x}px ${y}px`;
      }}
      onTouchEnd={(event) => {
        const [x, y] = wayOf(event);
        if (Math.max(Math.abs(x), -y) > farEnough) onClose();
        else event.currentTarget.style.translate = '';
      }}
    >
      <button type="button" className={styles.message} onClick={onPress}>
        <span className={styles.picture}>
          {hasPicture ? <img src={image} alt="" width={48} height={48} onError={() => setPicture(false)} /> : <Logo isShort height={22} />}
        </span>
        <span className={styles.texts}>
          <strong dir="auto">{title}</strong>
          <span className={styles.text} dir="auto">
            {text}
          </span>
        </span>
      </button>
      <IconButton icon="close" size={18} tone="quiet" label={t('label_close')} onPress={onClose} />
    </article>
  );
}
