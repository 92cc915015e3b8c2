import { observer } from 'mobx-react-lite';
import { defaultCurve, ownCurve, usualLimits } from '../../../../controls/curve/curve';
import { editCurve } from '../../../../controls/curve/editCurve';
import type { HolderProps } from '../../../../controls/old/showRecord';
import { readJsonPath } from '../../../../core/json/read';
import { circuitKind, hasModeRules } from '../../../../core/model/old/circuits';
import { hasFeature, isFirmwareAtLeast } from '../../../../core/model/old/controller';
import { controlModes, sensorGroupNames } from '../../../../core/model/old/heatingProgramme';
import { type SensorGroup, settingOf } from '../../../../core/model/old/programmeSettings';
import { bindProgramme, changeProgramme } from '../../../../core/objects/old/programme';
import { translate } from '../../../../core/texts/translate';
import { editLimits } from '../../../../ui/fields/editLimits';
import { useNavigator } from '../../../../ui/navigation/page';
import { RangeRow } from '../../../../ui/rows/RangeRow';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { CurveRow } from '../../curve/CurveRow';
import { programmeCurve, toProgrammeCurve } from '../../curve/programmeCurve';
import { showCurves } from '../../curve/showCurves';
import { editSensorGroup } from '../../parts/editSensorGroup';
import { NumberSetting, SwitchSetting } from '../../parts/SettingRows';
import styles from './coolant.module.css';

export const SensorsSection = observer(function SensorsSection({ holder }: HolderProps) {
  const { record } = holder;
  const isHotWater = circuitKind(record) === 'hotWater';
  const floorTitle = translate('Температура теплоносителя измеряет температуру пола');
  return (
    <Section title={translate('Termosensors')} look="card">
      {isFirmwareAtLeast(record, '2.5.0') && !isHotWater && (
        <SwitchSetting
          holder={holder}
          title={floorTitle}
          help={{ title: floorTitle, text: translate('sensor.isFloor') }}
          setting="flags_extend.agent_sensor_is_floor"
        />
      )}
      <SensorGroupRow
        holder={holder}
        title={translate(isHotWater ? 'Датчик бойлера' : 'Coolant body termosensor')}
        group="agent_sensors_group"
        reading="agent_value"
      />
      {!isHotWater && settingOf(record, 'auto_mode_conf.control_mode') !== controlModes.onRequest && (
        <SensorGroupRow
          holder={holder}
          title={translate('Room termosensor')}
          group="air_sensors_group"
          reading="air_value"
        />
      )}
      <SensorGroupRow
        holder={holder}
        title={translate('Environment termosensor')}
        group="out_sensors_group"
        reading="out_value"
      />
    </Section>
  );
});

interface SensorGroupRowProps extends HolderProps {
  title: string;
  group: SensorGroup;
  /** The key of the sensors' current value below "state". */
  reading: string;
}

const SensorGroupRow = observer(function SensorGroupRow({ holder, title, group, reading }: SensorGroupRowProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const value = readJsonPath(['state', reading], record.json, 'number');
  return (
    <Row
      title={title}
      value={
        <>
          {sensorGroupNames(record, group) || translate('Select')}
          <span className={value === undefined ? undefined : styles.reading}>{` (${value ?? '--'})`}</span>
        </>
      }
      onPress={() => void editSensorGroup(navigator, { title, holder, group, canReserve: hasModeRules(record) })}
      id={`programme.${group}`}
    />
  );
});

const coolantRange = { min: -55, max: 125, step: 1, unit: '°' };
const deviationRange = { min: 0.5, max: 10, step: 0.1 };

/** The limits of the coolant's temperature. */
export const CoolantSection = observer(function CoolantSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const { min, max } = coolantRange;
  const readLimits = () => ({
    low: settingOf(holder.record, 'agent_limit.min'),
    high: settingOf(holder.record, 'agent_limit.max'),
  });
  const title = translate('Coolant body limits');
  const editBoth = () =>
    editLimits(navigator, { ...coolantRange, read: readLimits, gap: 1, title }, ({ low, high }) => {
      if (low !== undefined) changeProgramme(holder, { 'agent_limit.min': Math.trunc(low) });
      if (high !== undefined) changeProgramme(holder, { 'agent_limit.max': Math.trunc(high) });
    });
  return (
    <Section title={translate('Coolant body')} look="card">
      <RangeRow
        {...{ title, ...readLimits(), min, max }}
        needsConnection={false}
        onPress={editBoth}
        id="programme.coolant"
      />
      {isFirmwareAtLeast(record, '2.0.0') && <LimitControlRows holder={holder} />}
      <SwitchSetting holder={holder} title={translate('Limit by PZA')} setting="flags.use_otc_agent_limit" />
      {settingOf(record, 'flags.use_otc_agent_limit') && <LimitCurveRows holder={holder} />}
    </Section>
  );
});

const LimitControlRows = observer(function LimitControlRows({ holder }: HolderProps) {
  const { record } = holder;
  return (
    <>
      <SwitchSetting
        holder={holder}
        title={translate('Контроль нижней границы')}
        setting="agent_limit.control_lower_coolant"
      />
      {settingOf(record, 'agent_limit.control_lower_coolant') && (
        <NumberSetting
          holder={holder}
          title={translate('Дельта (гистерезис) нижней границы')}
          setting="agent_limit.delta_min"
          range={deviationRange}
        />
      )}
      {isFirmwareAtLeast(record, '2.6.12') && (
        <SwitchSetting
          holder={holder}
          title={translate('Активен в летнем режиме')}
          setting="agent_limit.control_lower_coolant_in_summer_mode"
        />
      )}
      <SwitchSetting
        holder={holder}
        title={translate('Контроль верхней границы')}
        setting="agent_limit.control_upper_coolant"
      />
      {settingOf(record, 'agent_limit.control_upper_coolant') && (
        <NumberSetting
          holder={holder}
          title={translate('Дельта (гистерезис) верхней границы')}
          setting="agent_limit.delta_max"
          range={deviationRange}
        />
      )}
    </>
  );
});

const LimitCurveRows = observer(function LimitCurveRows({ holder }: HolderProps) {
  const { record } = holder;
  return (
    <>
      <CurveRow bound={bindProgramme(holder, 'agent_limit.otc_line')} programme={record} id="programme.curve" />
      {hasFeature(record, 'extendedCircuits') && (
        <NumberSetting
          holder={holder}
          title={translate('Смещение ветки ПЗА')}
          setting="agent_limit.otc_shift"
          range={{ min: -100, max: 100, step: 0.1, unit: '°' }}
        />
      )}
    </>
  );
});

/** The heating curves that a circuit follows, and its own curve, whose points the user sets. */
export const CurvesSection = observer(function CurvesSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { record } = holder;
  const title = translate('Своя кривая ПЗА');
  const edit = async () => {
    const storedPoints = programmeCurve(record);
    const suggestedPoints = storedPoints.length ? undefined : defaultCurve(usualLimits);
    const question = { title, curve: ownCurve, points: suggestedPoints ?? storedPoints, isEnabled: true, isWide: true };
    const edited = await editCurve(navigator, question);
    const points = edited && (edited.points ?? suggestedPoints);
    if (points) changeProgramme(holder, { otc_editable_points: toProgrammeCurve(points) });
  };
  return (
    <Section title={translate('Кривые ПЗА')} look="card">
      <Row title={translate('Кривые ПЗА')} onPress={() => void showCurves(navigator, holder)} id="programme.curves" />
      {hasModeRules(record) && <Row title={title} onPress={() => void edit()} id="programme.ownCurve" />}
    </Section>
  );
});
