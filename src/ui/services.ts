import type { App } from '../core/app';
import type { Hub } from '../core/hub';
import { useApp, useHub } from './appContext';
import type { AppNavigator } from './navigation/navigator';
import { useNavigator } from './navigation/page';

/** The services that an action needs to open pages and to work with the account. */
export interface Services {
  app: App;
  hub: Hub;
  navigator: AppNavigator;
}

export function useServices(): Services {
  return { app: useApp(), hub: useHub(), navigator: useNavigator() };
}
