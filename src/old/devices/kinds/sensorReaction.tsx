import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeCommands } from '../../../core/api/old/commands';
import { bind } from '../../../core/bound';
import { isFirmwareAtLeast } from '../../../core/model/old/controller';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { OptionRow } from '../../../ui/rows/OptionRow';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { AlarmDeviceRow } from '../alarms/AlarmDeviceRow';
import { ReactionTimeRow, ResetReactionRow } from '../alarms/ReactionTime';
import { SensorsRow } from '../alarms/SensorsRow';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { StateHead } from '../parts/StateHead';

const command = programmeCommands.reactionOnSensors;

/** A programme in which sensors switch a device: leak sensors can close the water valve, for example. */
export default observer(function SensorReaction({ holder }: HolderProps) {
  const active = bindDevice(holder, { at: 'config.flags.active', type: 'boolean', command });
  const inverse = bindDevice(holder, { at: 'config.flags.inverse', type: 'integer', command });
  const numberRow = (title: string, key: string, unit: string) => (
    <NumberRow
      title={translate(title)}
      range={{ min: 0, max: 9999, step: 1, unit: translate(unit) }}
      bound={bindDevice(holder, { at: `config.antijam.${key}`, type: 'integer', command, missing: 0 })}
      needsConnection
      id={`reaction.${key}`}
    />
  );
  return (
    <>
      <StateHead holder={holder} id="programme.state" />
      <Section title={translate('Global')} look="card">
        <SwitchRow
          title={translate('Manual mode')}
          bound={bind(
            () => !active.value,
            (isOn) => active.set(!isOn),
          )}
          needsConnection
          id="programme.manual"
        />
        <FavoriteRow holder={holder} />
        <AccessRow holder={holder} />
      </Section>
      <Section title={translate('Sensor List')} look="card">
        <SensorsRow holder={holder} />
      </Section>
      <Section title={translate('Control')} look="card">
        <AlarmDeviceRow holder={holder} title={translate('Device')} role="automatic_device" />
        <ResetReactionRow holder={holder} />
      </Section>
      <Section title={translate('Handle type')} look="card">
        <OptionRow
          title={translate('Mode')}
          options={[
            { value: 0, label: translate('Turn on (open)') },
            { value: 1, label: translate('Turn off (close)') },
          ]}
          bound={bind(
            () => (inverse.value === 1 ? 1 : 0),
            (value) => inverse.set(value),
          )}
          needsConnection
          id="reaction.inverse"
        />
        <ReactionTimeRow holder={holder} />
        {isFirmwareAtLeast(holder.record, '2.0.0') && (
          <>
            <SwitchRow
              title={translate('Периодическая активация (антизакисание)')}
              bound={bindDevice(holder, { at: 'config.flags.antijam', type: 'flag', command, missing: false })}
              needsConnection
              id="reaction.antijam"
            />
            {numberRow('Период включения', 'period_hours', 'hours')}
            {numberRow('Время включения', 'active_seconds', 'sec')}
          </>
        )}
      </Section>
      <JournalSection holder={holder} />
    </>
  );
});
