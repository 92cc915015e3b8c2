import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { clockText } from '../../../core/texts/dateText';
import type { WallTime } from '../../../core/texts/displayTime';
import { translate } from '../../../core/texts/translate';
import { pickDateTime } from '../../../ui/dates/pickDateTime';
import { pickZone, zoneName } from '../../../ui/dates/pickZone';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { bindClock, bindGsmTime, bindNtpTime, bindTimeZone } from './changes';
import { dayText, secondsOf, wallTimeOf } from './clock';
import { hasSerialNumber, systemOf } from './system';

const minuteOf = (time: WallTime) => Math.floor(secondsOf(time) / 60);

/** The controller's clock, its time zone, and the sources that it synchronises with. */
export const ClockSections = observer(function ClockSections({ holder }: HolderProps) {
  const navigator = useNavigator();
  const clock = bindClock(holder);
  const timeZone = bindTimeZone(holder);
  const time = clock.value === undefined ? undefined : wallTimeOf(clock.value);
  const title = translate('System time');

  const setClock = async () => {
    const pickedTime = await pickDateTime(navigator, { kind: 'clock', title, value: time });
    // The clock has moved on while the picker was open: saving an unchanged time would set it back.
    const isSet = pickedTime && (pickedTime.second > 0 || !time || minuteOf(pickedTime) !== minuteOf(time));
    if (isSet) clock.set(secondsOf(pickedTime));
  };
  const setZone = async () => {
    const { value } = timeZone;
    const pickedZone = await pickZone(navigator, { title: translate('Timezone'), value });
    if (pickedZone !== undefined && pickedZone !== value) timeZone.set(pickedZone);
  };
  return (
    <>
      <Section title={translate('Date and time')} look="card">
        <Row
          title={title}
          value={time && `${clockText(time)} ${dayText(time)}`}
          needsConnection
          onPress={() => void setClock()}
          id="controller.time"
        />
      </Section>
      {hasSerialNumber(systemOf(holder)) && (
        <Section title={translate('Time synchronization')} look="card">
          <Row
            title={translate('Timezone')}
            value={zoneName(timeZone.value ?? NaN)?.split(' ')[0] ?? translate('Select timezone')}
            needsConnection
            onPress={() => void setZone()}
            id="controller.timeZone"
          />
          <SwitchRow
            title={translate('Synchronization via NTP')}
            bound={bindNtpTime(holder)}
            needsConnection
            id="controller.ntp"
          />
          <SwitchRow
            title={translate('Synchronization via GSM')}
            bound={bindGsmTime(holder)}
            needsConnection
            id="controller.gsmTime"
          />
        </Section>
      )}
    </>
  );
});
