import { noBiometrics } from './biometrics';
import { noBranding } from './branding';
import { browserHistory } from './browserHistory';
import { buildSettings } from './buildSettings';
import { downloadFile, pickFile } from './chosenFiles';
import { browserFiles } from './files';
import { mailInBrowser } from './mail';
import { memoryOldDatabase } from './oldDatabase';
import { openFileInBrowser } from './openedFile';
import { isOutsideLink, openInBrowser } from './outside';
import { pageParts } from './pageParts';
import type { Platform } from './platform';
import { browserPreferences } from './preferences';
import { browserSecureStore } from './secureStore';
import { shareInBrowser } from './share';
import { standInCameras } from './standInCameras';
import { wifiWhenUsed } from './wifi';

export function browserPlatform(): Platform {
  // Browsers only have the stand-in cloud's pushes, widget, Wi-Fi and cameras.
  const pushServer = buildSettings.pushes?.standIn;
  const controllerHost = buildSettings.accessPoint?.host;
  const cameraServer = buildSettings.cameras?.standIn;
  void requestPersistence();
  return {
    ...pageParts(),
    ...browserHistory(),
    preferences: browserPreferences(),
    secureStore: browserSecureStore(),
    files: browserFiles(),
    oldDatabase: memoryOldDatabase(),
    biometrics: noBiometrics,
    branding: noBranding,
    requestOrientation() {},
    copyText: (text) => navigator.clipboard.writeText(text),
    canOpen: async (link) => isOutsideLink(link),
    openOutside: openInBrowser,
    pickFile,
    saveFile: downloadFile,
    composeMail: mailInBrowser,
    openFile: openFileInBrowser,
    share: shareInBrowser,
    scanCode: async (labels) => (await import('./scanner')).scanInBrowser(labels),
    pushes: async () => (pushServer ? (await import('./standInPushes')).standInPushes(pushServer) : undefined),
    homeWidget: async () => (pushServer ? (await import('./homeWidget')).standInHomeWidget() : undefined),
    wifi: controllerHost?.endsWith('.home.localhost')
      ? wifiWhenUsed(async () =>
          (await import('./standInWifi')).standInWifi(`http://${controllerHost}:${location.port}`),
        )
      : undefined,
    cameras: cameraServer ? standInCameras(cameraServer) : undefined,
    exit: () => location.replace('about:blank'),
  };
}

/** Otherwise browsers may clear the data of sites that they think unused. */
async function requestPersistence(): Promise<void> {
  if (!(await navigator.storage?.persisted())) await navigator.storage?.persist();
}
