import { observer } from 'mobx-react-lite';
import { untilReset } from '../../../controls/old/resetReaction';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { ChoiceList } from '../../../ui/choices/ChoiceList';
import { TimedChoice } from '../../../ui/choices/TimedChoice';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { SettingsPage } from '../parts/SettingsPage';
import { AlarmDeviceRow } from './AlarmDeviceRow';
import { bindBehaviour, bindConfirmation } from './alarmProgramme';

const untilDisarmed = 0;
const [steady, blinking] = [1, 2];

/** The settings of a guard's siren, lamp and control device. */
export const Signals = observer(function Signals({ holder }: HolderProps) {
  const navigator = useNavigator();
  const seconds = bindBehaviour(holder, 'arm_mode_sound').value;
  const light = bindBehaviour(holder, 'arm_mode_light').value;
  const confirmation = (signal: 'arm_mode_light' | 'arm_mode_sound') => (
    <SwitchRow
      title={translate('Подтверждать постановку и снятие с охраны')}
      bound={bindConfirmation(holder, signal)}
      needsConnection
      id={`guard.${signal}`}
    />
  );
  return (
    <>
      <Section title={translate('Sound device')} look="card">
        {confirmation('arm_mode_sound')}
        <Row
          title={translate('Режим работы звука')}
          value={seconds ? translate('На время {} сек', seconds) : translate('до снятия с охраны')}
          needsConnection
          onPress={() => void navigator.push(SirenPage, { holder })}
          id="guard.siren"
        />
        <AlarmDeviceRow holder={holder} title={translate('Sound device')} role="sound_device" />
      </Section>
      <Section title={translate('Light device')} look="card">
        {confirmation('arm_mode_light')}
        <Row
          title={translate('Режим работы света')}
          value={translate(light === steady ? 'Гореть при охране' : 'Мигать при охране')}
          needsConnection
          onPress={() => void navigator.push(LampPage, { holder })}
          id="guard.lamp"
        />
        <AlarmDeviceRow holder={holder} title={translate('Light device')} role="light_device" />
      </Section>
      <Section title={translate('Control device')} look="card">
        <AlarmDeviceRow holder={holder} title={translate('Control device')} role="extend_device" />
      </Section>
    </>
  );
});

const SirenPage = observer(function SirenPage({ holder }: HolderProps) {
  return (
    <SettingsPage title={translate('Режим работы звука')}>
      <Section title={translate('Limits')} look="card">
        <TimedChoice
          bound={bindBehaviour(holder, 'arm_mode_sound')}
          fixedOptions={[{ value: untilDisarmed, label: translate('до снятия с охраны') }]}
          otherValues={[untilReset]}
          label={(seconds) => (seconds ? translate('на время {} сек', seconds) : translate('задать время'))}
          min={1}
          max={9999}
        />
      </Section>
    </SettingsPage>
  );
});

const LampPage = observer(function LampPage({ holder }: HolderProps) {
  const { value, set } = bindBehaviour(holder, 'arm_mode_light');
  return (
    <SettingsPage title={translate('Режим работы света')}>
      <Section title={translate('Mode')} look="card">
        <ChoiceList
          label={translate('Режим работы света')}
          options={[
            { value: steady, label: translate('Гореть при охране') },
            { value: blinking, label: translate('Мигать при охране') },
          ]}
          value={value}
          onChoose={(chosen) => chosen !== value && set(chosen)}
        />
      </Section>
    </SettingsPage>
  );
});
