import { readFile } from 'node:fs/promises';
import { noBiometrics } from './biometrics';
import { noBranding } from './branding';
import { memoryFiles } from './files';
import { memoryOldDatabase } from './oldDatabase';
import type { Platform } from './platform';
import { memoryPreferences } from './preferences';
import { memorySecureStore } from './secureStore';

/** A platform for tests: empty stores, no network, and the parts that a test passes in. */
export function memoryPlatform(parts?: Partial<Platform>): Platform {
  return {
    preferences: memoryPreferences(),
    secureStore: memorySecureStore(),
    files: memoryFiles(),
    oldDatabase: memoryOldDatabase(),
    http: async () => {
      throw new TypeError('No network');
    },
    network: { isOn: true, ping: async () => {} },
    lifecycle: { isActive: true },
    screen: { width: 390, height: 844, isDark: false, textScale: 1 },
    address: { initialAddress: '/', show() {} },
    back: { listen: () => () => {} },
    links: { listen: () => () => {} },
    biometrics: noBiometrics,
    branding: noBranding,
    language: 'en',
    readAsset: (url) => readFile(`.${url}`, 'utf8'),
    hideSplash() {},
    requestOrientation() {},
    copyText: async () => {},
    canOpen: async () => true,
    openOutside: async () => true,
    pickFile: async () => undefined,
    saveFile: async ({ name }) => name,
    composeMail: async () => true,
    openFile: async () => true,
    share: async () => {},
    scanCode: async () => '',
    pushes: async () => undefined,
    homeWidget: async () => undefined,
    exit() {},
    ...parts,
  };
}
