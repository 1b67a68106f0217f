import styles from './Splash.module.css';

/** The brand's mark drawing itself: shown while the app opens. */
export function Splash() {
  return (
    <main className={styles.splash}>
      <svg className={styles.mark} viewBox="0 0 120 120" role="img" aria-label="QRV">
        <circle className={styles.ring} cx="54" cy="54" r="38" pathLength={1} />
        <path className={styles.tail} d="M72 72l26 26" pathLength={1} />
        <path className={styles.trend} d="M36 62l12-13 10 9 14-17" pathLength={1} />
      </svg>
    </main>
  );
}
