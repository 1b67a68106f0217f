import type { ComponentProps } from 'react';
import { StepDots } from '../../design/paging/StepDots';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import styles from './RegistrationScreen.module.css';

export interface StepFrame extends Omit<ComponentProps<typeof SupportScreen>, 'screenName'> {
  /** Starts at 0. */
  readonly step: number;
  readonly stepCount?: number;
}

/** Common frame of all registration steps. */
export function RegistrationScreen({ step, stepCount = 4, children, ...frame }: StepFrame) {
  return (
    <SupportScreen screenName="registration" {...frame}>
      <div className={styles.steps}>
        <StepDots count={stepCount} current={step} />
      </div>
      {children}
    </SupportScreen>
  );
}
