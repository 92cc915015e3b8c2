import { browserHttp } from './http';
import { pageLifecycle } from './lifecycle';
import { pageNetwork } from './network';
import type { Platform } from './platform';
import { pageScreen } from './screen';

async function readAsset(url: string): Promise<string> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`No file at ${url}`);
  return response.text();
}

/** The parts that a browser and the phone's web view have in common. */
export function pageParts() {
  return {
    http: browserHttp,
    network: pageNetwork(),
    lifecycle: pageLifecycle(),
    screen: pageScreen(),
    language: navigator.language.split('-')[0]!,
    readAsset,
    hideSplash: () => document.getElementById('splash')?.remove(),
  } satisfies Partial<Platform>;
}
