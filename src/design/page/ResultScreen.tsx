import type { ReactNode } from 'react';
import type { IconName } from '../icons/Icon';
import { Illustration } from '../icons/Illustration';
import { PageTitle } from './PageTitle';
import styles from './ResultScreen.module.css';
import { Screen } from './Screen';

interface Props {
  readonly icon: IconName;
  readonly tone?: 'up' | 'warn' | undefined;
  readonly title: string;
  /** Buttons for the next steps. */
  readonly footer: ReactNode;
  /** Explanation in paragraphs. */
  readonly children?: ReactNode;
}

/** A page that shows a result, such as the end of a process. */
export function ResultScreen({ icon, tone, title, footer, children }: Props) {
  return (
    <Screen footer={footer}>
      <div className={styles.result}>
        <Illustration icon={icon} tone={tone} />
        <PageTitle className={styles.title}>{title}</PageTitle>
        {children}
      </div>
    </Screen>
  );
}
