import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import type { Position } from '../../ui/fields/position';
import { PositionField } from '../../ui/fields/PositionField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './map.module.css';
import MapView from './MapView';
import type { PlaceQuestion } from './pickPlace';
import { PlaceDraft } from './placeDraft';

type PlacePageProps = PlaceQuestion & { close: (place?: Position) => void };

/** Lets the user choose a place on the map, by coordinates or from the phone's location. */
export default observer(function PlacePage({ title, place: initialPlace, isFixed, close }: PlacePageProps) {
  const [draft] = useState(() => new PlaceDraft(initialPlace));
  const { place, centre, centreKey, zoom, isLocating, refusal } = draft;
  const chooseOnMap = isFixed ? undefined : (chosen: Position) => draft.choose(chosen);
  const field = useRef<HTMLDivElement>(null);
  const confirmPlace = () => {
    // Commits the text that is still being typed.
    flushSync(() => (document.activeElement as HTMLElement | null)?.blur());
    const input = field.current!.querySelector('input')!;
    if (draft.place && input.ariaInvalid !== 'true') close(draft.place);
    else input.focus();
  };
  return (
    <PageFrame isWide bar={<TitleBar title={title} />}>
      <div className={styles.place}>
        <MapView
          centre={centre}
          centreKey={centreKey}
          zoom={zoom}
          marks={place && [{ id: 'place', place, view: <div className={styles.pin} />, onMove: chooseOnMap }]}
          onPress={chooseOnMap}
          onMoved={(_middle, now) => draft.followZoom(now)}
        />
        {!isFixed && (
          <div className={styles.choice}>
            <div ref={field}>
              <PositionField
                label={translate('map.coordinates')}
                placeholder="55.751244, 37.618423"
                bound={{ value: place, isBusy: false, isEnabled: true, set: (typed) => draft.chooseAndCentre(typed) }}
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
              onPress={() => void draft.locate()}
              id="place.locate"
            />
            <Button label={translate('map.choose')} onPress={confirmPlace} id="place.choose" />
          </div>
        )}
      </div>
    </PageFrame>
  );
});
