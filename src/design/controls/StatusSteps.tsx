import { Icon, type IconName } from '../icons/Icon';
import styles from './StatusSteps.module.css';

interface StatusStep {
  readonly title: string;
  readonly message?: string | undefined;
  readonly status: 'succeed' | 'failed' | 'processing';
}

const icons = { succeed: 'checkCircle', failed: 'failCircle', processing: 'clock' } as const satisfies Record<
  StatusStep['status'],
  IconName
>;

/** What has happened to an operation, one step below the other. */
export function StatusSteps({ steps }: { readonly steps: readonly StatusStep[] }) {
  return (
    <ol className={styles.steps}>
      {steps.map(({ title, message, status }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step may come twice, and none moves
        <li key={index} className={styles.step} data-status={status}>
          <Icon name={icons[status]} size={20} />
          <span className={styles.title}>{title}</span>
          {message && <span className={styles.message}>{message}</span>}
        </li>
      ))}
    </ol>
  );
}
