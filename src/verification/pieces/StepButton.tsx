import { type ComponentProps, useState } from 'react';
import { Button } from '../../design/controls/Button';
import { toasts } from '../../design/feedback/toasts';
import { useTexts } from '../../l10n/useTexts';
import type { MoneyNotice, UserVerificationFlow } from '../model/moneyRules';

interface Props extends Pick<ComponentProps<typeof Button>, 'variant' | 'size'> {
  readonly step: NonNullable<MoneyNotice['step']>;
  /** Opens the missing step. Resolves when the user is back. */
  readonly onStep: (flow: UserVerificationFlow) => Promise<unknown>;
}

export function StepButton({ step: { label, flow }, onStep, ...look }: Props) {
  const { t } = useTexts();
  const [isBusy, setBusy] = useState(false);
  const take = async (): Promise<void> => {
    setBusy(true);
    await onStep(flow).catch(toasts.fail);
    setBusy(false);
  };
  return (
    <Button {...look} isBusy={isBusy} onPress={take}>
      {t(label)}
    </Button>
  );
}
