import { type ReactNode, useEffect, useRef } from 'react';
import { Fold } from '../../design/cards/Fold';
import { Toggle } from '../../design/fields/Toggle';
import styles from './OrderSection.module.css';

interface Props {
  readonly title: string;
  readonly isOn: boolean;
  readonly onChange?: ((isOn: boolean) => void) | undefined;
  readonly children: ReactNode;
}

/** A value of an order that can be switched off. */
export function OrderSection({ title, isOn, onChange, children }: Props) {
  const section = useRef<HTMLElement>(null);
  const wasOn = useRef(isOn);
  useEffect(() => {
    if (wasOn.current === isOn) return;
    wasOn.current = isOn;
    const timer = setTimeout(() => section.current?.scrollIntoView({ block: 'nearest', behavior: 'smooth' }), 250);
    return () => clearTimeout(timer);
  }, [isOn]);
  return (
    <section ref={section} className={styles.section}>
      <header>
        <h2>{title}</h2>
        <Toggle label={title} value={isOn} onChange={onChange} />
      </header>
      <Fold isOpen={isOn}>
        <div className={styles.value}>{children}</div>
      </Fold>
    </section>
  );
}
