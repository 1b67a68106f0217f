import { useEffect, useMemo, useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useValue } from '../../core/state/useHolder';
import { useQuery } from '../../core/state/useQuery';
import { ErrorView } from '../../design/feedback/ErrorView';
import { PullToRefresh } from '../../design/feedback/PullToRefresh';
import { toasts } from '../../design/feedback/toasts';
import { TaggedText } from '../../design/text/TaggedText';
import { brand } from '../../l10n/brand';
import { useTexts } from '../../l10n/useTexts';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import type { User } from '../../session/model/user';
import { UserService } from '../../session/model/userService';
import { InterestService } from '../model/interestService';
import { interestTiers } from '../model/interestTiers';
import { InterestFigures } from './InterestFigures';
import styles from './InterestPage.module.css';
import { interestAddresses } from './interestAddresses';
import { TierCard } from './TierCard';
import { useViewReport } from './useViewReport';

/** The interest programme with the user's earnings and all tiers. */
export function InterestPage() {
  const navigation = useService(NavigationKey);
  const interest = useService(InterestService);
  const configuration = useService(RemoteConfiguration);
  const user = useValue(useService(UserService).user);
  const { t } = useTexts();
  useValue(configuration.entries);
  const [isUnknown, setUnknown] = useState(false);
  const isEligible = user !== undefined && interest.isEligible(user);

  const { isAnswered } = configuration;

  // The address may be opened by a user who is not eligible.
  useEffect(() => {
    if (isEligible) return;
    if (isAnswered) {
      navigation.reset(routes.tradingAccounts.location());
      return;
    }
    let isGone = false;
    void configuration.ready.then(() => {
      if (!isGone) setUnknown(true);
    });
    return () => {
      isGone = true;
    };
  }, [isEligible, isAnswered, configuration, navigation]);

  return (
    <SupportScreen title={t('interest_page_title')} screenName="interest">
      {isEligible ? (
        <Programme user={user} />
      ) : (
        isUnknown && !isAnswered && <ErrorView onRetry={() => configuration.ask().then(() => setUnknown(!configuration.isAnswered))} />
      )}
    </SupportScreen>
  );
}

function Programme({ user }: { readonly user: User }) {
  const { t, locale } = useTexts();
  const site = useService(AppConfiguration).service('interestSite');
  const figures = useService(InterestService).figures(user.id);
  const state = useQuery(figures);
  useViewReport(figures, user.residenceCountryId);

  const addresses = useMemo(() => interestAddresses(site, locale.language, location.origin), [site, locale]);
  const withLinks = (text: string): string =>
    site
      ? text
          .replace('<website>', `<link href="${addresses.website}">`)
          .replace('<t_n_c>', `<link href="${addresses.terms}">`)
          .replace(/<\/(website|t_n_c)>/g, '</link>')
      : text.replace(/<\/?(website|t_n_c)>/g, '');
  const prefix = brand === 'vorlen' ? 'vorlen_' : '';
  const current = Math.min(state.data?.currentTier ?? 0, interestTiers.length);

  return (
    <PullToRefresh onRefresh={() => figures.ask().catch(toasts.fail)}>
      <div className={styles.programme}>
        <section className={styles.about}>
          <h2>{t(`${prefix}interest_page_header_title`)}</h2>
          <p>
            <TaggedText text={withLinks(t(`${prefix}interest_page_header_description`))} />
          </p>
        </section>
        <InterestFigures state={state} onRetry={figures.load} />
        {interestTiers.map((tier, index) => (
          <TierCard key={tier.interest.toString()} tier={tier} number={index + 1} isCurrent={index + 1 === current} />
        ))}
        <p className={styles.end}>
          <TaggedText text={withLinks(t('interest_page_footer_description'))} />
        </p>
      </div>
    </PullToRefresh>
  );
}
