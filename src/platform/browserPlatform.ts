import { browserHistory } from './browserHistory';
import { memoryFiles } from './files';
import { browserHttp } from './http';
import { pageLifecycle } from './lifecycle';
import { memoryOldDatabase } from './oldDatabase';
import type { Platform } from './platform';
import { browserPreferences } from './preferences';
import { pageScreen } from './screen';
import { memorySecureStore } from './secureStore';
import { shareInBrowser } from './share';

export function browserPlatform(): Platform {
  return {
    ...browserHistory(),
    preferences: browserPreferences(),
    secureStore: memorySecureStore(),
    files: memoryFiles(),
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
