/** Who looks at the cameras, and how pushes about them find this phone. */
export interface CameraAccount {
  login: string;
  pushToken: string;
}

/** The app's native code for the cameras of one maker. */
export interface PhoneCameras {
  signIn(account: CameraAccount): Promise<void>;
  /** The maker's list as it comes, with the passwords. */
  list(login: string): Promise<Record<string, unknown>[]>;
  /** Opens a camera's moving picture. */
  show(uid: string, password: string): Promise<void>;
}

export const loginParams = ({ login, pushToken }: CameraAccount) => ({
  login,
  tocken: pushToken,
  topic: '',
  selflogin: true,
});
