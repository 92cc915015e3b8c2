import { registerPlugin } from '@capacitor/core';
import { loginParams, type PhoneCameras } from './cameras';

interface CamerasPlugin {
  zaridiLogin(params: ReturnType<typeof loginParams>): Promise<void>;
  /** The list is wrapped, since a plug-in can only return an object. */
  zaridiRefreshNew(params: { login: string }): Promise<{ cameras: Record<string, unknown>[] }>;
  vovidud(params: { uid: string; pass: string }): Promise<void>;
}

const shell = registerPlugin<CamerasPlugin>('qelvo/cameras');

export const phoneCameras: PhoneCameras = {
  signIn: (account) => shell.zaridiLogin(loginParams(account)),
  list: async (login) => (await shell.zaridiRefreshNew({ login })).cameras,
  show: (uid, password) => shell.vovidud({ uid, pass: password }),
};
