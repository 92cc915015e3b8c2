import { observer } from 'mobx-react-lite';
import { liveNumber, numberAt } from '../../../../../core/catalog/binding/metrics';
import { catalogText } from '../../../../../core/texts/catalogTexts';
import { useTile } from '../../tile';
import { TileSwitch } from '../../TileSwitch';
import { StatusFrame, writeValue } from '../../values';
import { Channel, Target } from './Channel';
import { switchAt, temperatureAt } from './settings';

const power = switchAt('settings.global.dhw');

export const HotWater = observer(function HotWater() {
  const { object } = useTile();
  const control = temperatureAt(object, 'settings.dhw');
  const flow = liveNumber(object, 'dashboard.dhw.consumption');
  const now = catalogText('controllers.widgets.circuit.actual');
  return (
    <StatusFrame>
      <Channel
        id="tile.dhw"
        actual="dashboard.dhw.temperature"
        caption={
          flow === undefined ? now : `${now} · ${writeValue(flow.toFixed(1))} ${catalogText('units.literPerMinute')}`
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
        power={<TileSwitch control={power} label={catalogText('app.dhwShort')} name="dhw" />}
      />
    </StatusFrame>
  );
});
