import { registerPlugin } from '@capacitor/core';
import type { Branding } from './branding';

interface BrandingPlugin {
  getBrand(): Promise<{ value: string }>;
  setBrand(brand: { value: string }): Promise<void>;
  restart(): Promise<void>;
}

const shell = registerPlugin<BrandingPlugin>('qelvo/branding');

/** A shell without this plug-in has a single icon for all brands. */
const isMissing = (error: unknown) => error instanceof Error && 'code' in error && error.code === 'UNIMPLEMENTED';

export const phoneBranding: Branding = {
  async currentBrand() {
    try {
      return (await shell.getBrand()).value;
    } catch (error) {
      if (isMissing(error)) return undefined;
      throw error;
    }
  },
  show: (brand) => shell.setBrand({ value: brand }),
  restart: () => shell.restart(),
};
