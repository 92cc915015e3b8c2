/** Under which brand's icon the phone lists the app. */
export interface Branding {
  /** Undefined where the shell doesn't tell. */
  shown(): Promise<string | undefined>;
  show(brand: string): Promise<void>;
  restart(): Promise<void>;
}

/** A browser lists no apps, so nothing ever differs there. */
export const noBranding: Branding = {
  shown: async () => undefined,
  async show() {},
  async restart() {},
};
