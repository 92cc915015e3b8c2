import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../../controls/old/AccessRow';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { readJsonPath } from '../../../../core/json/read';
import { canPauseForHotWater, circuitKind } from '../../../../core/model/old/circuits';
import { hasFeature } from '../../../../core/model/old/controller';
import { isKind } from '../../../../core/model/old/kinds';
import { settingOf } from '../../../../core/model/old/programmeSettings';
import type { ObjectRecord } from '../../../../core/model/old/records/objectRecord';
import { controlDeviceOf, pumpDeviceOf } from '../../../../core/model/old/records/parse';
import { bindEnabled, bindManualMode, bindProgramme } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { pickDuration } from '../../../../ui/dates/pickDuration';
import { useNavigator } from '../../../../ui/navigation/page';
import { PickerRow } from '../../../../ui/rows/PickerRow';
import { Section } from '../../../../ui/rows/Section';
import { SwitchRow } from '../../../../ui/rows/SwitchRow';
import { BoilerReset } from '../../parts/BoilerReset';
import { FavoriteRow } from '../../parts/FavoriteRow';
import { SwitchSetting } from '../../parts/SettingRows';

interface ResetSectionProps extends HolderProps {
  /** Whether it is shown even if the boiler reports no error. */
  isAlwaysThere?: boolean;
  needsConnection?: boolean;
}

/** Offers to reset a boiler that has stopped with an error. */
export const ResetSection = observer(function ResetSection(props: ResetSectionProps) {
  const { holder, isAlwaysThere, needsConnection } = props;
  const { boiler: adapter } = holder;
  if (!adapter) return null;
  const hasError = readJsonPath(['error_description', 'status'], adapter.record.json, 'integer') === 1;
  if (!hasError && !isAlwaysThere) return null;
  return <BoilerReset adapter={adapter} needsConnection={needsConnection} id="programme.reset" />;
});

export const GlobalSection = observer(function GlobalSection({ holder }: HolderProps) {
  const { record } = holder;
  const kind = circuitKind(record);
  const hasRequests = hasFeature(record, 'heatRequests');
  const hasNotices = hasFeature(record, 'emergencyNotices');
  return (
    <Section title={translate('Global settings')} look="card">
      <EnabledRow holder={holder} />
      <FavoriteRow holder={holder} />
      {hasRequests && canPauseForHotWater(record) && (
        <SwitchSetting
          holder={holder}
          title={translate('Отключать при нагреве ГВС')}
          setting="flags.hot_water_priority"
        />
      )}
      {hasRequests && kind !== 'hotWater' && (
        <SwitchSetting
          holder={holder}
          title={translate('Принимать запросы тепла от контуров')}
          setting="flags.accept_heat_requests"
        />
      )}
      {hasNotices && (
        <SwitchSetting
          holder={holder}
          title={translate('Оповещать о наступлении аварийного режима')}
          setting="notify.emergency"
        />
      )}
      {hasNotices && (
        <SwitchSetting
          holder={holder}
          title={translate('Оповещать о выходе из аварийного режима')}
          setting="notify.stable"
        />
      )}
      <AccessRow holder={holder} />
    </Section>
  );
});

/** The switch that enables a programme, with a note on what its devices do while it is disabled. */
export const EnabledRow = observer(function EnabledRow({ holder }: HolderProps) {
  return (
    <SwitchRow
      title={translate('Enabled')}
      description={disabledHint(holder.record)}
      bound={bindEnabled(holder)}
      id="programme.enabled"
    />
  );
});

function disabledHint(programme: ObjectRecord): string {
  const heater = controlDeviceOf(programme);
  const hasPump = !!pumpDeviceOf(programme);
  if (heater && isKind(heater, 'mixerDrive'))
    return translate(hasPump ? 'circuit.offWithMixerAndPump' : 'circuit.offWithMixer');
  return translate(hasPump ? 'circuit.offWithPump' : 'circuit.off');
}

const maxManualSeconds = 6 * 3600;

/** The manual mode of a programme, which can end by itself after a time. */
export const ManualSection = observer(function ManualSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const manual = bindManualMode(holder);
  const minutes = settingOf(holder.record, 'auto_activate_delay_minutes');
  const pickMinutes = async () => {
    const seconds = await pickDuration(navigator, {
      title: translate('Delay'),
      seconds: (minutes ?? 0) * 60,
      max: maxManualSeconds,
      wheels: 'hm',
    });
    return seconds === undefined ? undefined : Math.round(seconds / 60);
  };
  return (
    <Section title={translate('Manual mode')} look="card">
      <SwitchRow title={translate('Manual mode')} bound={manual} id="programme.manual" />
      {manual.value && (
        <SwitchSetting holder={holder} title={translate('Auto turn off manual mode')} setting="flags.auto_activate" />
      )}
      {manual.value && (
        <PickerRow
          title={translate('Turn off after')}
          value={minutes === undefined ? '' : `${minutes}${translate(' min')}`}
          bound={bindProgramme(holder, 'auto_activate_delay_minutes')}
          pick={pickMinutes}
          id="programme.manualTime"
        />
      )}
    </Section>
  );
});
