import { observable, runInAction } from 'mobx';

export type Language = 'ru' | 'en';

// Read by all texts and requests; only `app/appearance` and tests set them.
const textLanguage = observable.box<Language>('ru');
const answerLanguage = observable.box<Language>('en');

/** The language of the texts on screen. */
export const shownLanguage = (): Language => textLanguage.get();

/** The language that requests ask the cloud to answer in. */
export const requestLanguage = (): Language => answerLanguage.get();

/**
 * Applies the user's choice, or the device's language. Returns the language of the texts: on a device with a third
 * language that is Russian, while the cloud answers in English.
 */
export function setLanguage(chosen: Language | undefined, device: string): Language {
  runInAction(() => answerLanguage.set(chosen ?? (device === 'ru' ? 'ru' : 'en')));
  return chosen ?? (device === 'en' ? 'en' : 'ru');
}

/** Sets the language of the texts on screen. Called together with a change of the texts. */
export function setShownLanguage(language: Language): void {
  textLanguage.set(language);
}
