import { useRef, useState } from 'react';
import { PageLayer } from '../../design/layers/PageLayer';
import { useTexts } from '../../l10n/useTexts';
import { type IdentityCheckHandle, IdentityCheckPage, type IdentityCheckProps } from './IdentityCheckPage';

/** The identity service in full screen. */
export function IdentityCheckLayer({ onEnd, ...check }: IdentityCheckProps) {
  const { t } = useTexts();
  const content = useRef<IdentityCheckHandle>(null);
  const [isDone, setDone] = useState<boolean>();
  return (
    <PageLayer
      isStill
      isOpen={isDone === undefined}
      onClose={() => content.current?.close()}
      onGone={() => onEnd(isDone === true)}
      label={t('realaccount_identity_verification')}
    >
      <IdentityCheckPage ref={content} {...check} onEnd={setDone} />
    </PageLayer>
  );
}
