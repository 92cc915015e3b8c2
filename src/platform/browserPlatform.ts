import { browserHistory } from './browserHistory';
import { browserFiles } from './files';
import { browserHttp } from './http';
import { pageLifecycle } from './lifecycle';
import { memoryOldDatabase } from './oldDatabase';
import type { Platform } from './platform';
import { browserPreferences } from './preferences';
import { pageScreen } from './screen';
import { browserSecureStore } from './secureStore';
import { shareInBrowser } from './share';

export function browserPlatform(): Platform {
  const files = browserFiles();
  void keepData();
  return {
    ...browserHistory(),
    preferences: browserPreferences(),
    secureStore: browserSecureStore(),
    files,
    oldDatabase: memoryOldDatabase(),
    http: browserHttp,
    lifecycle: pageLifecycle(),
    screen: pageScreen(),
    language: new Intl.Locale(navigator.language).language,
    async readAsset(url) {
      const answer = await fetch(url);
      if (!answer.ok) throw new Error(`No file at ${url}`);
      return answer.text();
    },
    hideSplash: () => document.getElementById('splash')?.remove(),
    fixPortrait() {},
    share: shareInBrowser,
    exit: () => location.replace('about:blank'),
  };
}

/** Else browsers clear the data of sites that they think unused. */
async function keepData(): Promise<void> {
  if (!(await navigator.storage?.persisted())) await navigator.storage?.persist();
}
