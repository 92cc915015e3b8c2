import { browserPlatform } from '../../src/platform/browserPlatform';

Object.assign(window, { platform: browserPlatform() });
