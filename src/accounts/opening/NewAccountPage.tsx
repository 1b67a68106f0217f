import { NavigationKey } from '../../core/routing/navigation';
import type { PageProps } from '../../core/routing/route';
import type { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useTexts } from '../../l10n/useTexts';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import { AccountTypes } from './AccountTypes';

/** Opens another demo or live account. */
export function NewAccountPage({ params: { serverType } }: PageProps<typeof routes.newAccount>) {
  const navigation = useService(NavigationKey);
  const { t } = useTexts();
  return (
    <SupportScreen title={t('new_account_page_title')} screenName="newAccount" hasNoPadding>
      <AccountTypes serverType={serverType} onCreated={({ id }) => navigation.pop(id)} />
    </SupportScreen>
  );
}
