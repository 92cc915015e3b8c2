import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';
import { findPosition, PositionFailure } from '../../platform/location';
import { Button } from '../../ui/basics/Button';
import type { Position } from '../../ui/fields/position';
import { PositionField } from '../../ui/fields/PositionField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { usePageTitle } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './map.module.css';
import MapView from './MapView';
import type { PlaceQuestion } from './pickPlace';
import { plainPlace } from './place';

/** Shows a whole town. */
const defaultZoom = 12;

type PlacePageProps = PlaceQuestion & { close: (place?: Position) => void };

/** Lets the user choose a place on the map, by coordinates or from the phone's location. */
export default observer(function PlacePage({ title, place: initialPlace, isFixed, close }: PlacePageProps) {
  usePageTitle(title);
  const [place, setPlace] = useState(initialPlace);
  // Where to move the map for a place that wasn't chosen on it.
  const [centre, setCentre] = useState<Position>();
  const [centreKey, setCentreKey] = useState(0);
  // The zoom for such a move: the user's own, but at least `defaultZoom`.
  const [zoom, setZoom] = useState(defaultZoom);
  const [isLocating, setLocating] = useState(false);
  const [refusal, setRefusal] = useState<'denied' | 'unavailable'>();
  const latestPlace = useRef(initialPlace);
  const field = useRef<HTMLDivElement>(null);

  const choose = (chosen: Position) => {
    latestPlace.current = plainPlace(chosen);
    setRefusal(undefined);
    setPlace(latestPlace.current);
  };
  const chooseAndCentre = (chosen: Position) => {
    choose(chosen);
    setCentre(plainPlace(chosen));
    setCentreKey((before) => before + 1);
  };
  const locate = async () => {
    const placeBefore = latestPlace.current;
    setLocating(true);
    setRefusal(undefined);
    try {
      const position = await findPosition();
      // The user may have chosen another place meanwhile.
      if (latestPlace.current === placeBefore) chooseAndCentre(position);
    } catch (error) {
      logLine(`Map: место не определено: ${error}`);
      setRefusal(error instanceof PositionFailure ? error.reason : 'unavailable');
    } finally {
      setLocating(false);
    }
  };
  const confirmPlace = () => {
    // Commits the text that is still being typed.
    flushSync(() => (document.activeElement as HTMLElement | null)?.blur());
    const input = field.current!.querySelector('input')!;
    if (latestPlace.current && input.ariaInvalid !== 'true') close(latestPlace.current);
    else input.focus();
  };
  return (
    <PageFrame isWide bar={<TitleBar title={title} />}>
      <div className={styles.place}>
        <MapView
          centre={centre}
          centreKey={centreKey}
          zoom={centre && zoom}
          marks={
            place && [
              { id: 'place', place, view: <div className={styles.pin} />, onMove: isFixed ? undefined : choose },
            ]
          }
          onPress={isFixed ? undefined : choose}
          onMoved={(_middle, now) => setZoom(Math.max(defaultZoom, now))}
        />
        {!isFixed && (
          <div className={styles.choice}>
            <div ref={field}>
              <PositionField
                label={translate('map.coordinates')}
                placeholder="55.751244, 37.618423"
                bound={{ value: place, isBusy: false, isEnabled: true, set: chooseAndCentre }}
                id="place.coordinates"
              />
            </div>
            {refusal && (
              <p className={styles.refusal} role="alert">
                {translate(`map.${refusal}`)}
              </p>
            )}
            <Button
              kind="plain"
              icon="qelvo-icon-map-location-dot"
              label={translate('map.locate')}
              isBusy={isLocating}
              onPress={() => void locate()}
              id="place.locate"
            />
            <Button label={translate('map.choose')} onPress={confirmPlace} id="place.choose" />
          </div>
        )}
      </div>
    </PageFrame>
  );
});
