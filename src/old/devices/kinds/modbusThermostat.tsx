import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/showRecord';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { FirmwareSection } from '../parts/FirmwareSection';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { LoraMaster } from '../parts/LoraMaster';
import { ChannelSection } from '../thermostat/ChannelSection';
import { ChannelStates } from '../thermostat/ChannelStates';
import { CircuitRow } from '../thermostat/CircuitRow';
import { AloneSection, ScreenSection } from '../thermostat/OwnSections';

/** A room thermostat with a screen, which can also measure the floor and heat by itself. */
export default observer(function ModbusThermostat({ holder: { channels } }: HolderProps) {
  // What is no matter of one channel belongs to the first, whichever is open.
  const holder = channels[0]!;
  // The floor would take what is set for the thermostat, which would know nothing of it.
  const hasAir = !holder.lacksAir;
  return (
    <>
      <ChannelStates holder={holder} />
      {hasAir && (
        <>
          <LoraMaster holder={holder} />
          <General holder={holder} />
        </>
      )}
      {channels.map((channel) => (
        <ChannelSection key={channel.id} holder={channel} />
      ))}
      {hasAir && (
        <>
          <Section title={translate('Circuits binding')} look="card">
            <CircuitRow holder={holder} title={translate('Первый контур отопления')} place="prog_therm" />
            <CircuitRow holder={holder} title={translate('Второй контур отопления')} place="second_prog_therm" />
          </Section>
          <ScreenSection holder={holder} />
          <AloneSection holder={holder} />
        </>
      )}
      <HistoryCard key={holder.id} holder={holder} />
      <JournalSection holder={holder} />
      {hasAir && <FirmwareSection holder={holder} />}
      <DeviceFacts holder={holder} />
    </>
  );
});
