import { autorun, runInAction } from 'mobx';
import type { App } from '../core/app';
import { setTimezone } from '../core/texts/displayTime';
import { setLanguage } from '../core/texts/language';
import { loadTexts } from '../core/texts/translate';
import type { Appearance } from '../ui/theme/theme';

/** Looks, language and time follow the settings from now on. Resolves when the first texts are there. */
export async function followSettings(app: App): Promise<void> {
  const { platform, settings, theme, access } = app;
  autorun(() => setTimezone(settings.current.timezone));
  autorun(() => {
    const { accent, partnerId, partnerBrand, textScale, theme: chosen } = settings.current;
    const look: Appearance = {
      brightness: chosen ?? (platform.screen.isDark ? 'dark' : 'light'),
      accent,
      partnerId,
      isPartner: partnerBrand,
      cabinet: access.cabinet,
      phoneScale: platform.screen.textScale,
      textScale,
    };
    runInAction(() => theme.apply(look));
  });
  let texts: Promise<void> | undefined;
  autorun(() => {
    const language = setLanguage(settings.current.language, platform.language);
    document.documentElement.lang = language;
    texts = loadTexts(language, platform.readAsset);
    texts.catch((error) => app.errors.record(error));
  });
  await texts;
}
