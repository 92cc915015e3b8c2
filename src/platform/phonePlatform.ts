import { App } from '@capacitor/app';
import { AppLauncher } from '@capacitor/app-launcher';
import { Clipboard } from '@capacitor/clipboard';
import { SystemBars, SystemBarsStyle } from '@capacitor/core';
import { Preferences } from '@capacitor/preferences';
import { ScreenOrientation } from '@capacitor/screen-orientation';
import { Share, type ShareOptions } from '@capacitor/share';
import { SplashScreen } from '@capacitor/splash-screen';
import { TextZoom } from '@capacitor/text-zoom';
import { reaction, runInAction } from 'mobx';
import { browserHistory } from './browserHistory';
import { buildSettings } from './buildSettings';
import { pickFile } from './chosenFiles';
import { orientationLock } from './orientationLock';
import { isOutsideLink } from './outside';
import { pageParts } from './pageParts';
import { phoneBiometrics } from './phoneBiometrics';
import { phoneBranding } from './phoneBranding';
import { phoneCameras } from './phoneCameras';
import { phoneFiles, writeForOthers } from './phoneFiles';
import { mailOnPhone } from './phoneMail';
import { phoneOldDatabase } from './phoneOldDatabase';
import { openFileOnPhone } from './phoneOpenedFile';
import { scanOnPhone } from './phoneScanner';
import { phoneSecureStore } from './phoneSecureStore';
import { countOnPhone } from './phoneStatistics';
import type { Platform } from './platform';
import { preferencesIn } from './preferences';
import { wifiWhenUsed } from './wifi';

const exitDelay = 5_000;

/**
 * The native shell's plug-ins, and the web view's own parts for the rest. Requests go through the web view too: the
 * shell's HTTP plug-in can't stream, and loses the order of JSON members.
 */
export function phonePlatform(): Platform {
  const page = pageParts();
  const controllerHost = buildSettings.accessPoint?.host;
  followTextSize(page);
  return {
    ...page,
    address: browserHistory().address,
    preferences: preferencesIn({
      read: async (key) => (await Preferences.get({ key })).value,
      write: (key, value) => Preferences.set({ key, value }),
      remove: (key) => Preferences.remove({ key }),
    }),
    secureStore: phoneSecureStore(),
    files: phoneFiles(),
    biometrics: phoneBiometrics(),
    branding: phoneBranding,
    cameras: phoneCameras,
    countFailure: countOnPhone,
    oldDatabase: phoneOldDatabase(),
    back: {
      listen(onBack) {
        const listener = App.addListener('backButton', onBack);
        return () => void listener.then((handle) => handle.remove());
      },
    },
    links: {
      // The shell keeps a link that arrives before anyone listens.
      listen(onLink) {
        const listener = App.addListener('appUrlOpen', ({ url }) => onLink(url));
        return () => void listener.then((handle) => handle.remove());
      },
    },
    hideSplash() {
      page.hideSplash();
      // Android has no fade-out (`capacitor.config.json`), since that would reset the status bar's style.
      void SplashScreen.hide();
    },
    matchStatusBar(isDark) {
      const isBarDark = isBelowStatusBar() ? page.screen.isDark : isDark;
      void SystemBars.setStyle({ style: isBarDark ? SystemBarsStyle.Dark : SystemBarsStyle.Light });
    },
    requestOrientation: orientationLock(
      (orientation) => void ScreenOrientation.lock({ orientation: `${orientation}-primary` }),
    ),
    copyText: (text) => Clipboard.write({ string: text }),
    canOpen: async (url) => isOutsideLink(url) && (await AppLauncher.canOpenUrl({ url })).value,
    openOutside: async (url) => isOutsideLink(url) && (await AppLauncher.openUrl({ url })).completed,
    pickFile,
    saveFile: sharePhoneFile,
    composeMail: mailOnPhone,
    openFile: openFileOnPhone,
    share,
    scanCode: scanOnPhone,
    pushes: async () => (await import('./phonePushes')).phonePushes(),
    homeWidget: async () => (await import('./phoneHomeWidget')).phoneHomeWidget(),
    wifi: controllerHost
      ? wifiWhenUsed(async () => (await import('./phoneWifi')).phoneWifi(controllerHost))
      : undefined,
    exit() {
      // Gives the app time to send what is unsent, as whenever it goes to the background.
      void App.minimizeApp();
      setTimeout(() => page.lifecycle.isActive || void App.exitApp(), exitDelay);
    },
  };
}

/**
 * Whether the page begins below the status bar, which then has the phone's own colours: true before Android 15, and in
 * web views before 140. Newer phones report "Android 10; K".
 */
const isBelowStatusBar = () => /Android (\d|1[0-4])\b(?!; K\b)|Chrome\/1[123]\d\./.test(navigator.userAgent);

/** Follows the phone's text size. The web view's own zoom is off: the app only enlarges texts that have room. */
function followTextSize({ lifecycle, screen }: ReturnType<typeof pageParts>): void {
  void TextZoom.set({ value: 1 });
  const updateTextScale = async () => {
    const { value } = await TextZoom.getPreferred();
    runInAction(() => (screen.textScale = value));
  };
  reaction(
    () => lifecycle.isActive,
    (isActive) => isActive && void updateTextScale(),
    { fireImmediately: true },
  );
}

async function share(link: string): Promise<void> {
  await openShareSheet({ url: link });
}

/** The phone's share sheet can save the file or send it on. */
async function sharePhoneFile(file: File): Promise<string | undefined> {
  return (await openShareSheet({ files: [await writeForOthers(file)] })) ? file.name : undefined;
}

/** Opens the share sheet; false if the user cancels it. */
async function openShareSheet(content: ShareOptions): Promise<boolean> {
  try {
    await Share.share(content);
    return true;
  } catch (error) {
    if (error instanceof Error && error.message === 'Share canceled') return false;
    throw error;
  }
}
