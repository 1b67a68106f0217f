import { useState } from 'react';
import { NavigationKey } from '../../core/routing/navigation';
import { useService } from '../../core/services';
import { toasts } from '../../design/feedback/toasts';
import { Flag } from '../../design/icons/Flag';
import { Sheet } from '../../design/layers/Sheet';
import { OptionList } from '../../design/options/OptionList';
import { languageFlag, ownLanguageName } from '../../l10n/languages';
import { type AppLocale, localeLanguageTag, selectableLocales } from '../../l10n/locale';
import { LocaleChoice } from '../../l10n/localeChoice';
import { useTexts } from '../../l10n/useTexts';
import { DeviceSettings } from '../../platform/settings/deviceSettings';

/** The available languages in a sheet. It closes at once; the texts follow when they are loaded. */
export function LanguagePage() {
  const navigation = useService(NavigationKey);
  const locales = useService(LocaleChoice);
  const settings = useService(DeviceSettings);
  const { t, locale } = useTexts();
  const [isOpen, setOpen] = useState(true);
  const offered = selectableLocales(navigator.language);

  const change = async (chosen: AppLocale): Promise<void> => {
    const tag = localeLanguageTag(chosen);
    const isNew = tag !== (settings.language.value ?? localeLanguageTag(locale));
    try {
      // Without a network the texts may be missing, but the choice is stored.
      await Promise.all([isNew && settings.changeLanguage(tag), locales.setLocale(chosen)]);
    } catch (error) {
      toasts.fail(error);
    }
  };

  const title = t('profile_details_choose_language');
  return (
    <Sheet isOpen={isOpen} onClose={() => setOpen(false)} onGone={() => navigation.pop()} title={title}>
      <OptionList
        label={title}
        options={offered.map((each) => ({
          value: localeLanguageTag(each),
          title: ownLanguageName(each),
          lang: localeLanguageTag(each),
          start: <Flag country={languageFlag(each)} />,
        }))}
        value={localeLanguageTag(locale)}
        onSelect={(tag) => {
          setOpen(false);
          const chosen = offered.find((each) => localeLanguageTag(each) === tag);
          if (chosen) void change(chosen);
        }}
      />
    </Sheet>
  );
}
