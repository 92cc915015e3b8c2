import type { Position } from '../../ui/fields/position';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

export interface PlaceQuestion {
  title: string;
  place?: Position;
  /** Only shows the place. */
  isFixed?: boolean;
}

const PlacePage = lazy(() => import('./PlacePage'));

/** Lets the user choose a place on a map; undefined if he leaves without a choice. */
export function pickPlace(navigator: AppNavigator, question: PlaceQuestion): Promise<Position | undefined> {
  return navigator.push(PlacePage, question);
}
