import { useRef, useState } from 'react';
import { Button } from '../../design/controls/Button';
import { toasts } from '../../design/feedback/toasts';
import { Illustration } from '../../design/icons/Illustration';
import { Sheet } from '../../design/layers/Sheet';
import { useTexts } from '../../l10n/useTexts';
import type { IdentityCheckSession } from '../model/identityCheck';
import styles from './IdentityCheckSheet.module.css';

interface Props extends Pick<IdentityCheckSession, 'kind' | 'finish'> {
  /** The sheet has closed. `isDone`: the user completed the check. */
  readonly onEnd: (isDone: boolean) => void;
}

/** Simulates the identity service: selects the result without a camera. */
export function IdentityCheckSheet({ kind, finish, onEnd }: Props) {
  const { t } = useTexts();
  const [isOpen, setOpen] = useState(true);
  const [sending, setSending] = useState<'passed' | 'failed'>();
  const isDone = useRef(false);

  const send = async (outcome: 'passed' | 'failed'): Promise<void> => {
    setSending(outcome);
    try {
      await finish(outcome === 'passed');
      isDone.current = true;
      setOpen(false);
    } catch (error) {
      toasts.fail(error);
      setSending(undefined);
    }
  };

  return (
    <Sheet
      isOpen={isOpen}
      // Cannot be closed while the result is being sent.
      onClose={() => !sending && setOpen(false)}
      onGone={() => onEnd(isDone.current)}
      title={t('realaccount_identity_verification')}
      footer={
        <>
          <Button isBusy={sending === 'passed'} isDisabled={sending === 'failed'} onPress={() => send('passed')}>
            {t('identity_check_passed')}
          </Button>
          <Button variant="outlined" isBusy={sending === 'failed'} isDisabled={sending === 'passed'} onPress={() => send('failed')}>
            {t('identity_check_not_passed')}
          </Button>
        </>
      }
    >
      <div className={styles.check}>
        <Illustration icon={kind === 'selfie' ? 'face' : 'idCard'} />
        <p>{t('identity_check_note')}</p>
      </div>
    </Sheet>
  );
}
