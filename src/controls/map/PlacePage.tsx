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

/** Shows a town. */
const usual = 12;

type PlacePageProps = PlaceQuestion & { close: (place?: Position) => void };

/** A place, chosen by a tap, typed, or taken from where the phone is. */
export default observer(function PlacePage({ title, place: given, isFixed, close }: PlacePageProps) {
  usePageTitle(title);
  const [place, setPlace] = useState(given);
  // Where the map is led when the place didn't come from the map itself.
  const [centre, setCentre] = useState<Position>();
  const [leads, setLeads] = useState(0);
  // The map doesn't go farther away than the user has it.
  const [zoom, setZoom] = useState(usual);
  const [isLocating, setLocating] = useState(false);
  const [refusal, setRefusal] = useState<'denied' | 'unavailable'>();
  const latest = useRef(given);
  const field = useRef<HTMLDivElement>(null);

  const choose = (chosen: Position) => {
    latest.current = plainPlace(chosen);
    setRefusal(undefined);
    setPlace(latest.current);
  };
  const lead = (chosen: Position) => {
    choose(chosen);
    setCentre(plainPlace(chosen));
    setLeads((before) => before + 1);
  };
  const locate = async () => {
    const before = latest.current;
    setLocating(true);
    setRefusal(undefined);
    try {
      const found = await findPosition();
      // Whoever has chosen another place meanwhile keeps it.
      if (latest.current === before) lead(found);
    } catch (error) {
      logLine(`Map: место не определено: ${error}`);
      setRefusal(error instanceof PositionFailure ? error.reason : 'unavailable');
    } finally {
      setLocating(false);
    }
  };
  const finish = () => {
    // A text that is still being typed counts as typed to the end.
    flushSync(() => (document.activeElement as HTMLElement | null)?.blur());
    const input = field.current!.querySelector('input')!;
    if (latest.current && input.ariaInvalid !== 'true') close(latest.current);
    else input.focus();
  };
  return (
    <PageFrame isWide bar={<TitleBar title={title} />}>
      <div className={styles.place}>
        <MapView
          centre={centre}
          lead={leads}
          zoom={centre && zoom}
          marks={
            place && [
              { id: 'place', place, view: <div className={styles.pin} />, onMove: isFixed ? undefined : choose },
            ]
          }
          onPress={isFixed ? undefined : choose}
          onMoved={(_middle, now) => setZoom(Math.max(usual, now))}
        />
        {!isFixed && (
          <div className={styles.choice}>
            <div ref={field}>
              <PositionField
                label={translate('map.coordinates')}
                placeholder="55.751244, 37.618423"
                bound={{ value: place, isBusy: false, isEnabled: true, set: lead }}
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
            <Button label={translate('map.choose')} onPress={finish} id="place.choose" />
          </div>
        )}
      </div>
    </PageFrame>
  );
});
