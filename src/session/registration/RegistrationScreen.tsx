import type { ComponentProps } from 'react';
import { StepDots } from '../../design/controls/StepDots';
import { Screen } from '../../design/page/Screen';
import { SupportChatButton } from '../../platform/supportChat/SupportChatButton';
import styles from './RegistrationScreen.module.css';

export interface StepFrame extends ComponentProps<typeof Screen> {
  /** From 0. */
  readonly step: number;
  readonly stepCount?: number;
}

/** The frame that all steps of becoming a client share. */
export function RegistrationScreen({ step, stepCount = 4, children, ...frame }: StepFrame) {
  return (
    <Screen actions={<SupportChatButton screenName="registration" />} {...frame}>
      <div className={styles.steps}>
        <StepDots count={stepCount} current={step} />
      </div>
      {children}
    </Screen>
  );
}
