import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isKind, type KindName } from '../../../core/model/old/kinds';
import { DeviceRecord, interfaceGroups } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { bindDeviceFlag, type DeviceFlag, hasNoticeFlags } from '../../../core/objects/old/deviceFlags';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { CorrectionRow } from './CorrectionRow';
import { FavoriteRow } from './FavoriteRow';

interface GeneralProps extends HolderProps {
  firstRow?: ReactNode;
  /** For a device whose readings can be corrected: their unit. */
  correctionUnit?: string;
  /** Rows that only this kind has. */
  children?: ReactNode;
}

const alarmingKinds: readonly KindName[] = [
  'climateSensor',
  'batterySensor',
  'analogSensor',
  'carbonMonoxideSensor',
  'discreteSensor',
  'measuringBlock',
  'thermostat',
];
const kindsWithoutJournal: readonly KindName[] = ['loraAdapter', 'keyFob'];
const kindsWithoutBattery: readonly KindName[] = ['actuator', 'camera', 'batterySensor', 'analogSensor'];

/** The settings that devices of all kinds share. */
export const General = observer(function General(props: GeneralProps) {
  const { holder, firstRow, correctionUnit, children } = props;
  const { record } = holder;
  const isOneOf = (kinds: readonly KindName[]) => kinds.some((kind) => isKind(record, kind));
  const flagRow = (title: string, flag: DeviceFlag) => (
    <SwitchRow title={translate(title)} bound={bindDeviceFlag(holder, flag)} needsConnection id={`device.${flag}`} />
  );
  const hasJournal = !isOneOf(kindsWithoutJournal);
  return (
    <Section title={isKind(record, 'keyFob') ? undefined : translate('Global settings')} look="card">
      {firstRow}
      {isOneOf(alarmingKinds) &&
        (hasNoticeFlags(record) ? (
          <>
            {flagRow('Оповещать о норме', 'notif_norm_alarm')}
            {flagRow('Оповещать о тревоге', 'notif_alarm_alarm')}
          </>
        ) : (
          flagRow('Active', 'enabled')
        ))}
      {hasJournal && flagRow('Journal', 'journal')}
      {hasJournal && <FavoriteRow holder={holder} />}
      {correctionUnit !== undefined && <CorrectionRow holder={holder} unit={correctionUnit} />}
      {hasJournal && hasBattery(record) && flagRow('Disharge notifictaion', 'battery_discharge_alarm')}
      {children}
      <AccessRow holder={holder} />
    </Section>
  );
});

/** Whether a device has a battery. Sensors with two states have one only if they report its charge. */
function hasBattery(record: ObjectRecord): boolean {
  if (!(record instanceof DeviceRecord) || record.interfaceGroup !== interfaceGroups.radio) return false;
  if (kindsWithoutBattery.some((kind) => isKind(record, kind))) return false;
  return !isKind(record, 'discreteSensor') || record.powerQuality !== undefined;
}
