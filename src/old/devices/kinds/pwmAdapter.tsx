import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { translate } from '../../../core/texts/translate';
import { HeatAdapter } from '../heatAdapter/HeatAdapter';

/** An adapter that controls a heat source by pulse-width modulation, and reports the units of its signals. */
export default observer(function PwmAdapter({ holder }: HolderProps) {
  const readUnits = (key: string) => readJsonPath(['state', key], holder.record.json, 'text') ?? '';
  const setpoint = {
    title: translate('Coolant body setpoint'),
    text: translate(
      'Если адаптер не добавлен в программу отопления, он будет пытаться поддерживать заданную температуру в теплоносителе.',
    ),
  };
  return (
    <HeatAdapter
      holder={holder}
      units={{ output: readUnits('output_units'), input: readUnits('input_units') }}
      setpointHelp={setpoint}
    />
  );
});
