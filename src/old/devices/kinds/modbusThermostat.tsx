import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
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
import { ScreenSection, StandaloneSection } from '../thermostat/OwnSections';

/** A room thermostat with a screen, which can also measure the floor and heat by itself. */
export default observer(function ModbusThermostat({ holder: { channels } }: HolderProps) {
  // Settings of the whole thermostat belong to its first channel, whichever channel is open.
  const holder = channels[0]!;
  // Hides the thermostat's settings until the air channel is known: the floor channel would accept them without effect.
  const hasAir = !holder.isMissingAirChannel;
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
            <CircuitRow holder={holder} title={translate('Первый контур отопления')} slot="prog_therm" />
            <CircuitRow holder={holder} title={translate('Второй контур отопления')} slot="second_prog_therm" />
          </Section>
          <ScreenSection holder={holder} />
          <StandaloneSection holder={holder} />
        </>
      )}
      <HistoryCard key={holder.id} holder={holder} />
      <JournalSection holder={holder} />
      {hasAir && <FirmwareSection holder={holder} />}
      <DeviceFacts holder={holder} />
    </>
  );
});
