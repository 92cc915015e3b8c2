import { observer } from 'mobx-react-lite';
import { liveNumber, numberAt } from '../../../../../core/catalog/binding/metrics';
import { catalogText } from '../../../../../core/texts/catalogTexts';
import { useTile } from '../../tile';
import { TileSwitch } from '../../TileSwitch';
import { StatusFrame, writeValue } from '../../values';
import { Channel, Target } from './Channel';
import { switchAt, temperatureAt } from './settings';

const powerControl = switchAt('settings.global.dhw');

export const HotWater = observer(function HotWater() {
  const { object } = useTile();
  const control = temperatureAt(object, 'settings.dhw');
  const flow = liveNumber(object, 'dashboard.dhw.consumption');
  const actualCaption = catalogText('controllers.widgets.circuit.actual');
  return (
    <StatusFrame>
      <Channel
        id="tile.dhw"
        actualPath="dashboard.dhw.temperature"
        caption={
          flow === undefined
            ? actualCaption
            : `${actualCaption} · ${writeValue(flow.toFixed(1))} ${catalogText('units.literPerMinute')}`
        }
        target={
          numberAt(object, control.path) !== undefined && (
            <Target
              control={control}
              caption={catalogText('controllers.widgets.circuit.target')}
              decimals={0}
              id="tile.dhw"
            />
          )
        }
        power={<TileSwitch control={powerControl} label={catalogText('app.dhwShort')} name="dhw" />}
      />
    </StatusFrame>
  );
});
