/** The version of this build, such as "2.10.0". */
export const appVersion: string = import.meta.env.VITE_APP_VERSION ?? '';
