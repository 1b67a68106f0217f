import { useState } from 'react';
import { Icon, type IconName } from '../icons/Icon';
import styles from './StatusSteps.module.css';

interface StatusStep {
  readonly title: string;
  readonly message?: string | undefined;
  /** `ended`: without success and without an error. */
  readonly status: 'succeed' | 'failed' | 'processing' | 'ended';
}

const icons = { succeed: 'check', failed: 'close', processing: 'clock', ended: 'minus' } as const satisfies Record<
  StatusStep['status'],
  IconName
>;

/** Timeline of an operation. Only the last step is highlighted. */
export function StatusSteps({ steps }: { readonly steps: readonly StatusStep[] }) {
  const [known] = useState(steps.length);
  return (
    <ol>
      {steps.map(({ title, message, status }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step may come twice, and none moves
        <li key={index} className={styles.step} data-status={status} data-new={index >= known || undefined}>
          <span className={styles.mark}>{index === steps.length - 1 && <Icon name={icons[status]} size={12} />}</span>
          <span className={styles.title}>{title}</span>
          {message && <span className={styles.message}>{message}</span>}
        </li>
      ))}
    </ol>
  );
}
