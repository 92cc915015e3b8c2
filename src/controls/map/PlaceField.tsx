import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { PositionField } from '../../ui/fields/PositionField';
import { useNavigator } from '../../ui/navigation/page';
import styles from './map.module.css';
import { hasMaps } from './mapStyle';
import { pickPlace } from './pickPlace';

/** A place, typed or chosen on a map. If it is locked, the map only shows it. */
export const PlaceField = observer(function PlaceField(props: ComponentProps<typeof PositionField>) {
  const { label = '', bound } = props;
  const navigator = useNavigator();
  const choose = async () => {
    const place = await pickPlace(navigator, { title: label, place: bound.value, isFixed: !bound.isEnabled });
    if (place) bound.set(place);
  };
  const button = (
    // A tap on the locked field says why; a tap on this button must not.
    <div className={styles.pick} onClick={(event) => event.stopPropagation()}>
      <Button
        kind="round"
        icon="qelvo-icon-map-location-dot"
        label={translate('map.show')}
        isDisabled={!bound.isEnabled && !bound.value}
        onPress={() => void choose()}
        id="place.pick"
      />
    </div>
  );
  return <PositionField {...props} trailing={hasMaps && button} />;
});
