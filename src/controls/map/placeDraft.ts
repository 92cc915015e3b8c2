import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { logLine } from '../../core/log/logLine';
import { findPosition, PositionFailure } from '../../platform/location';
import type { Position } from '../../ui/fields/position';
import { plainPlace } from './place';

/** Shows a whole town. */
const townZoom = 12;

/** A place while the user chooses it, and where the map moves for it. */
export class PlaceDraft {
  /** The last place that wasn't chosen on the map: the map moves there. */
  centre: Position | undefined = undefined;
  /** Counts these moves, since two can have the same centre. */
  centreKey = 0;
  /** The zoom for these moves: the user's own, but at least `townZoom`; for the phone's location always that. */
  zoom = townZoom;
  isLocating = false;
  /** Why the phone's location is unknown. */
  refusal: 'denied' | 'unavailable' | undefined = undefined;

  constructor(public place: Position | undefined) {
    makeAutoObservable(this, { place: observableRef, centre: observableRef });
  }

  choose(place: Position): void {
    this.place = plainPlace(place);
    this.refusal = undefined;
  }

  chooseAndCentre(place: Position, zoom = this.zoom): void {
    this.choose(place);
    this.zoom = zoom;
    this.centre = this.place;
    this.centreKey++;
  }

  followZoom(zoom: number): void {
    this.zoom = Math.max(townZoom, zoom);
  }

  /** Chooses the phone's location, unless the user chooses another place meanwhile. */
  async locate(): Promise<void> {
    const placeBefore = this.place;
    this.isLocating = true;
    this.refusal = undefined;
    try {
      const position = await findPosition();
      if (this.place === placeBefore) this.chooseAndCentre(position, townZoom);
    } catch (error) {
      logLine(`Map: место не определено: ${error}`);
      runInAction(() => (this.refusal = error instanceof PositionFailure ? error.reason : 'unavailable'));
    } finally {
      runInAction(() => (this.isLocating = false));
    }
  }
}
