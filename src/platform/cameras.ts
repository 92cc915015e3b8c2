/** The user's name at the camera service, and the token for pushes to this phone. */
export interface CameraAccount {
  login: string;
  pushToken: string;
}

/** The app's native code for the cameras of one maker. */
export interface PhoneCameras {
  signIn(account: CameraAccount): Promise<void>;
  /** The maker's unparsed list of cameras, with their passwords. */
  list(login: string): Promise<Record<string, unknown>[]>;
  /** Opens a camera's live video. */
  show(uid: string, password: string): Promise<void>;
}

export const loginParams = ({ login, pushToken }: CameraAccount) => ({
  login,
  tocken: pushToken,
  topic: '',
  selflogin: true,
});
