import { observable, runInAction } from 'mobx';

export type Language = 'ru' | 'en';

// Read by every text on screen and by every request; only `App` sets them.
const shown = observable.box<Language>('ru');
const request = observable.box<Language>('en');

/** The language of the texts on screen. */
export const shownLanguage = (): Language => shown.get();

/** The language that requests name to the cloud. */
export const requestLanguage = (): Language => request.get();

/**
 * Takes over the user's choice, or the device's language when there is none. Gives the language to load texts of:
 * whoever reads a third language gets Russian texts, but English answers.
 */
export function setLanguage(chosen: Language | undefined, device: string): Language {
  runInAction(() => request.set(chosen ?? (device === 'ru' ? 'ru' : 'en')));
  return chosen ?? (device === 'en' ? 'en' : 'ru');
}

/** The texts on screen are in this language from now on. Called together with a change of the texts. */
export function setShownLanguage(language: Language): void {
  shown.set(language);
}
