import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { programmeCommands } from '../../../core/api/old/commands';
import { bind } from '../../../core/bound';
import { hasEarlyController } from '../../../core/model/old/controller';
import { stateTextColour } from '../../../core/model/old/stateColours';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { isArmed, shortDelay, toggleGuard } from '../../../core/objects/old/guard';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { pickDuration } from '../../../ui/dates/pickDuration';
import { useNavigator } from '../../../ui/navigation/page';
import { PickerRow } from '../../../ui/rows/PickerRow';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { SensorsRow } from '../alarms/SensorsRow';
import { Signals } from '../alarms/Signals';
import { FavoriteRow } from '../parts/FavoriteRow';
import { JournalSection } from '../parts/JournalSection';
import { StateHead } from '../parts/StateHead';

const [armedColour, disarmedColour, alarmColour] = ['#0bc40b', '#8e8e93', '#ff0000'];

/** The colour of a guard's state. The controller reports it seconds later, or after the delay before arming. */
function colourOf(guard: ObjectHolder, delay: number, isDark: boolean): string {
  if (!isArmed(guard)) return disarmedColour;
  const reported = stateTextColour(guard.record, isDark);
  if (reported === alarmColour || reported === armedColour) return reported;
  return delay > shortDelay ? disarmedColour : armedColour;
}

/** The guard of a house: whether it is armed, which sensors it watches, and which devices it switches in an alarm. */
export default observer(function Guard({ holder }: HolderProps) {
  const { notices, theme } = useApp();
  const navigator = useNavigator();
  const toggle = () => toggleGuard(holder, notices);
  const delay = bindDevice(holder, {
    at: 'config.arm_del',
    type: 'integer',
    command: programmeCommands.security,
    missing: 0,
  });
  const colour = colourOf(holder, delay.value!, theme.isDark);
  const hasSignals = !hasEarlyController(holder.record);
  return (
    <>
      <StateHead holder={holder} colour={colour} onPress={toggle} id="guard.state" />
      <Section title={translate('Global')} look="card">
        <FavoriteRow holder={holder} />
        <AccessRow holder={holder} />
      </Section>
      <Section title={translate('Guard')} look="card">
        <SwitchRow
          title={translate('Armed')}
          bound={bind(() => isArmed(holder), toggle)}
          needsConnection
          id="guard.armed"
        />
      </Section>
      <Section title={translate('Security sensor list')} look="card">
        <SensorsRow holder={holder} />
        <PickerRow
          title={translate('Security state delay')}
          value={`${delay.value}${translate(' sec')}`}
          bound={delay}
          pick={() =>
            pickDuration(navigator, {
              title: translate('Delay'),
              seconds: delay.value ?? 0,
              max: 9999,
              wheels: 'hms',
            })
          }
          needsConnection
          id="guard.delay"
        />
      </Section>
      {hasSignals && <Signals holder={holder} />}
      <JournalSection holder={holder} />
    </>
  );
});
