import { SegmentSwitch } from '../../design/controls/SegmentSwitch';
import { useTexts } from '../../l10n/useTexts';

interface Props {
  readonly label: string;
  readonly value: 'phone' | 'email';
  readonly onChange: (provider: 'phone' | 'email') => unknown;
}

export function ContactSwitch(props: Props) {
  const { t } = useTexts();
  const options = [
    { value: 'phone', label: t('change_password_page_phone_button') },
    { value: 'email', label: t('change_password_page_email_button') },
  ] as const;
  return <SegmentSwitch {...props} options={options} />;
}
