import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import { translate } from '../../../core/texts/translate';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { HistoryCard } from '../history/HistoryCard';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { ObjectHead } from '../parts/ObjectHead';
import { DelaySection } from '../sensors/DelaySection';
import { LimitSection } from '../sensors/LimitSection';

/** A carbon monoxide sensor, which can also flash and sound. */
export default observer(function CarbonMonoxideSensor({ holder }: HolderProps) {
  const signalRow = (name: string, flag: string) => {
    const title = translate(name);
    const bound = bindDevice(holder, {
      at: `config.pm_flags_b.${flag}`,
      type: 'boolean',
      command: 'set_flags_to_3x_system_sensor',
      missing: true,
    });
    const help = { title, text: translate(`${name}_hint`) };
    return <SwitchRow title={title} help={help} bound={bound} needsConnection id={`device.${flag}`} />;
  };
  return (
    <>
      <ObjectHead holder={holder} />
      <General holder={holder}>
        {signalRow('Light Indication', 'light_indication_enable')}
        {signalRow('Sound Indication', 'sound_indication_enable')}
      </General>
      <DelaySection holder={holder} />
      <LimitSection
        holder={holder}
        limit="pm_max"
        range={{ min: 0, max: 200, step: 1, decimals: 0, unit: 'ppm' }}
        floor={3}
      />
      <HistoryCard holder={holder} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
