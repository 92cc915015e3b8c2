/*
 * Turns each camera operation into a JSON POST whose path ends in the method's name. All of them
 * go through `call`, which returns the parsed reply or throws.
 */
import { loginParams, type PhoneCameras } from './cameras';
import { openInBrowser } from './outside';

/** The native camera code, as the stand-in cloud simulates it. A camera's video opens in a new window. */
export function standInCameras(address: string): PhoneCameras {
  const call = async <T>(method: string, params: object): Promise<T> => {
    const response = await fetch(`${address}/${method}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(params),
    });
    // Parsed before the status is checked, because a refusal carries its message in the JSON too.
    const content = await response.json();
    if (!response.ok) throw new Error(content.message);
    return content;
  };
  return {
    signIn: (account) => call('zaridiLogin', loginParams(account)),
    list: (login) => call('zaridiRefreshNew', { login }),
    async show(uid, password) {
      // This `window` is the server's reply and hides the global one here.
      const { window } = await call<{ window: string }>('vovidud', { uid, pass: password });
      if (!(await openInBrowser(window))) throw new Error('The browser allows no window');
    },
  };
}
