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
import type { Platform } from './platform';
import { preferencesIn } from './preferences';
import { turning } from './turning';
import { wifiWhenUsed } from './wifi';

/**
 * The native shell's parts; the rest is its web view's, as in any browser. That holds for requests too: the shell's own
 * give an answer only when it is complete, and lose the order of JSON members.
 */
export function phonePlatform(): Platform {
  const page = pageParts();
  const controller = buildSettings.accessPoint?.host;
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
    oldDatabase: phoneOldDatabase(),
    back: {
      listen(onBack) {
        const listener = App.addListener('backButton', onBack);
        return () => void listener.then((handle) => handle.remove());
      },
    },
    links: {
      // A link that comes before anyone listens waits in the shell.
      listen(onLink) {
        const listener = App.addListener('appUrlOpen', ({ url }) => onLink(url));
        return () => void listener.then((handle) => handle.remove());
      },
    },
    hideSplash() {
      page.hideSplash();
      // Android's picture goes at once (`capacitor.config.json`): fading out, it would undo how the clock looks.
      void SplashScreen.hide();
    },
    matchStatusBar(isDark) {
      const isBarDark = endsBelowBar() ? page.screen.isDark : isDark;
      void SystemBars.setStyle({ style: isBarDark ? SystemBarsStyle.Dark : SystemBarsStyle.Light });
    },
    turnScreen: turning((way) => void ScreenOrientation.lock({ orientation: `${way}-primary` })),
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
    ...(controller && { wifi: wifiWhenUsed(async () => (await import('./phoneWifi')).phoneWifi(controller)) }),
    exit: () => void App.exitApp(),
  };
}

/**
 * Before Android 15, and in web views before 140, the page ends below the bar, which has the phone's own colours then.
 * Newer phones call themselves "Android 10; K".
 */
const endsBelowBar = () => /Android (\d|1[0-4])\b(?!; K\b)|Chrome\/1[123]\d\./.test(navigator.userAgent);

/** The web view would enlarge all texts by itself; the app does it where it fits, so the view's own zoom is off. */
function followTextSize({ lifecycle, screen }: ReturnType<typeof pageParts>): void {
  void TextZoom.set({ value: 1 });
  const read = async () => {
    const { value } = await TextZoom.getPreferred();
    runInAction(() => (screen.textScale = value));
  };
  reaction(
    () => lifecycle.isActive,
    (isActive) => isActive && void read(),
    { fireImmediately: true },
  );
}

async function share(link: string): Promise<void> {
  await offer({ url: link });
}

/** The phone's share sheet offers to keep a file, or to send it on. */
async function sharePhoneFile(file: File): Promise<string | undefined> {
  return (await offer({ files: [await writeForOthers(file)] })) ? file.name : undefined;
}

/** False when the user leaves the sheet. */
async function offer(what: ShareOptions): Promise<boolean> {
  try {
    await Share.share(what);
    return true;
  } catch (error) {
    if (error instanceof Error && error.message === 'Share canceled') return false;
    throw error;
  }
}
