import { autorun, reaction, when } from 'mobx';
import type { App } from '../core/app';
import type { Appearance } from '../core/look';
import { attempt } from '../core/settings/storing';
import { setTimezone } from '../core/texts/displayTime';
import { setLanguage, shownLanguage } from '../core/texts/language';
import { loadTexts } from '../core/texts/translate';

/** Keeps theme, language and time zone in line with the settings. Resolves once the first texts have loaded. */
export async function followSettings({ platform, settings, theme, access }: App): Promise<void> {
  autorun(() => setTimezone(settings.current.timezone));
  reaction(
    (): Appearance => {
      const { accent, partnerId, partnerBrand, textScale, theme: chosenTheme } = settings.current;
      return {
        brightness: chosenTheme ?? (platform.screen.isDark ? 'dark' : 'light'),
        accent,
        partnerId,
        isPartner: partnerBrand,
        cabinet: access.cabinet,
        phoneScale: platform.screen.textScale,
        textScale,
      };
    },
    (look) => theme.apply(look),
    { fireImmediately: true },
  );
  autorun(() => platform.matchStatusBar?.(theme.isDark));
  const showTexts = () => {
    const language = setLanguage(settings.current.language, platform.language);
    document.documentElement.lang = language;
    return loadTexts(language, platform.readAsset);
  };
  reaction(
    () => settings.current.language,
    async () => {
      // A browser can't load them without a network.
      await showTexts().catch(() => when(() => platform.network.isOn).then(showTexts));
      // Read by older versions, and by the page's script that requests the texts before the app runs.
      const locale = shownLanguage() === 'ru' ? 'ru_RU' : 'en_US';
      await attempt('locale save failed: ', () => platform.preferences.write('locale', locale));
    },
  );
  await showTexts();
}
