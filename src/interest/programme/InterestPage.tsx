import { useEffect, useMemo, useState } from 'react';
import { Loggers } from '../../core/log/loggers';
import { NavigationKey } from '../../core/routing/navigation';
import { routes } from '../../core/routing/routes';
import { useService } from '../../core/services';
import { useHolder, useHolderState, useValue } from '../../core/state/useHolder';
import { ErrorView } from '../../design/feedback/ErrorView';
import { toasts } from '../../design/feedback/toasts';
import { PullToRefresh } from '../../design/page/PullToRefresh';
import { TaggedText } from '../../design/text/TaggedText';
import { brand } from '../../l10n/brand';
import { useTexts } from '../../l10n/useTexts';
import { Analytics } from '../../platform/analytics/analytics';
import { AppConfiguration } from '../../platform/configuration/appConfiguration';
import { RemoteConfiguration } from '../../platform/configuration/remoteConfiguration';
import { Countries } from '../../platform/countries/countries';
import { SupportScreen } from '../../platform/supportChat/SupportScreen';
import type { User } from '../../session/model/user';
import { UserService } from '../../session/model/userService';
import { InterestService } from '../model/interestService';
import { interestTiers } from '../model/interestTiers';
import { InterestFigures } from './InterestFigures';
import styles from './InterestPage.module.css';
import { interestAddresses } from './interestAddresses';
import { InterestHolder } from './interestHolder';
import { TierCard } from './TierCard';

/** The interest programme with the user's earnings and all tiers. */
export function InterestPage() {
  const navigation = useService(NavigationKey);
  const interest = useService(InterestService);
  const configuration = useService(RemoteConfiguration);
  const countries = useService(Countries);
  const analytics = useService(Analytics);
  const site = useService(AppConfiguration).service('interestSite');
  const log = useService(Loggers).get('flowInterest');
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
        <Programme site={site} services={{ user, interest, countries, analytics, log }} />
      ) : (
        isUnknown && !isAnswered && <ErrorView onRetry={() => configuration.ask().then(() => setUnknown(!configuration.isAnswered))} />
      )}
    </SupportScreen>
  );
}

interface Props {
  readonly site: string;
  readonly services: ConstructorParameters<typeof InterestHolder>[0] & { readonly user: User };
}

function Programme({ site, services }: Props) {
  const { t, locale } = useTexts();
  const holder = useHolder(() => new InterestHolder(services));
  const state = useHolderState(holder);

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
    <PullToRefresh onRefresh={() => holder.send({ type: 'LoadInterestEvent', isForced: true }).catch(toasts.fail)}>
      <div className={styles.programme}>
        <section className={styles.about}>
          <h2>{t(`${prefix}interest_page_header_title`)}</h2>
          <p>
            <TaggedText text={withLinks(t(`${prefix}interest_page_header_description`))} />
          </p>
        </section>
        <InterestFigures state={state} onRetry={() => holder.add({ type: 'LoadInterestEvent', isForced: false })} />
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
