/** The brand whose icon stands for the app on the phone. */
export interface Branding {
  /** Undefined if the shell can't change icons. */
  currentBrand(): Promise<string | undefined>;
  show(brand: string): Promise<void>;
  restart(): Promise<void>;
}

/** For browsers, where the app has no icon to change. */
export const noBranding: Branding = {
  currentBrand: async () => undefined,
  async show() {},
  async restart() {},
};
