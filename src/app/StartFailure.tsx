import { useLayoutEffect } from 'react';
import { splash } from './entrance/splash';
import styles from './StartFailure.module.css';

/** Shown if the app could not start. Uses no services, not even the texts. */
export function StartFailure() {
  useLayoutEffect(splash.settle, []);
  return (
    <main className={styles.page} role="alert">
      <h1>Oops! Something went wrong.</h1>
      <button type="button" onClick={() => location.reload()}>
        Retry
      </button>
    </main>
  );
}
