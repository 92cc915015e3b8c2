import type { App } from '../core/app';
import type { Hub } from '../core/hub';
import { useApp, useHub } from './appContext';
import type { AppNavigator } from './navigation/navigator';
import { useNavigator } from './navigation/page';

/** What an action needs that opens pages and works with the account. */
export interface Services {
  app: App;
  hub: Hub;
  navigator: AppNavigator;
}

export function useServices(): Services {
  return { app: useApp(), hub: useHub(), navigator: useNavigator() };
}
