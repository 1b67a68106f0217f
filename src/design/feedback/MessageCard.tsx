import { type TouchEvent, useLayoutEffect, useRef, useState } from 'react';
import { useTexts } from '../../l10n/useTexts';
import { IconButton } from '../controls/IconButton';
import { Logo } from '../icons/Logo';
import { guardNew } from '../layers/guardSecondTap';
import { Announcement } from '../text/Announcement';
import { MaskedText, spokenText } from '../text/MaskedText';
import styles from './MessageCard.module.css';
import { useReadingTime } from './useReadingTime';

interface Props {
  /** The message as received: an equal one that follows is another one. */
  readonly message: object;
  readonly title: string;
  readonly text: string;
  /** Of title and text. */
  readonly lang: string;
  /** Address of a picture; by default the brand's letter. */
  readonly image?: string | undefined;
  readonly onPress: () => unknown;
  readonly onClose: () => unknown;
}

const farEnough = 48;
/** Milliseconds. */
const timeOnScreen = 60_000;

const canScroll = ({ scrollTop, clientHeight, scrollHeight }: Element): boolean => scrollTop + clientHeight < scrollHeight - 1;

/** A push message, shown over any page until it is pressed, closed or swiped away, or a minute is over. */
export function MessageCard({ message, title, text, lang, image, onPress, onClose }: Props) {
  const texts = useTexts();
  const [hasPicture, setPicture] = useState(image !== undefined);
  const from = useRef({ x: 0, y: 0, isReading: false });
  const card = useRef<HTMLElement>(null);
  const body = useRef<HTMLSpanElement>(null);
  useReadingTime(message, timeOnScreen, card, onClose);
  useLayoutEffect(() => guardNew(card.current), []);

  const wayOf = ({ changedTouches: { 0: touch } }: TouchEvent): readonly [number, number] => {
    const [x, y] = [(touch?.clientX ?? 0) - from.current.x, Math.min(0, (touch?.clientY ?? 0) - from.current.y)];
    if (Math.abs(x) > Math.abs(y)) return [x, 0];
    return [0, from.current.isReading ? 0 : y];
  };

  return (
    <article
      ref={card}
      className={styles.card}
      onTouchStart={({ target, touches: { 0: touch } }) => {
        // A finger on a long text scrolls it to its end first.
        const isReading = target instanceof Node && body.current?.contains(target) === true && canScroll(body.current);
        from.current = { x: touch?.clientX ?? 0, y: touch?.clientY ?? 0, isReading };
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
      onTouchCancel={({ currentTarget }) => {
        currentTarget.style.translate = '';
      }}
    >
      <Announcement message={message} role="status" lang={lang}>
        {spokenText(`${title}\n${text}`, texts)}
      </Announcement>
      <button type="button" className={styles.message} onClick={onPress}>
        <span className={styles.picture}>
          {hasPicture ? <img src={image} alt="" width={48} height={48} onError={() => setPicture(false)} /> : <Logo isShort height={22} />}
        </span>
        <span className={styles.texts} lang={lang}>
          <strong dir="auto">{title}</strong>
          <span ref={body} className={styles.text} dir="auto">
            <MaskedText>{text}</MaskedText>
          </span>
        </span>
      </button>
      <IconButton icon="close" size={18} tone="quiet" label={texts.t('label_close')} onPress={onClose} />
    </article>
  );
}
