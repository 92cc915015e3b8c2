import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { isKind } from '../../../core/model/old/kinds';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Icon } from '../../../ui/icons/Icon';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import styles from './FirmwareSection.module.css';
import { batteryNotice, offeredFirmware, updateFirmware } from './updateFirmware';

interface FirmwareSectionProps extends HolderProps {
  /** Whether an update leaves out the devices that belong to this one. */
  isSingle?: boolean;
  /** How long the device has been running, shown above its versions. */
  uptime?: string;
}

const versions = [
  ['Аппаратная версия', 'hw_version'],
  ['Версия загрузчика', 'boot_fw_version'],
  ['Версия ПО', 'fw_version'],
] as const;

/** The versions of a device, with the offer of newer firmware. Hidden if nothing is known. */
export const FirmwareSection = observer(function FirmwareSection({ holder, isSingle, uptime }: FirmwareSectionProps) {
  const { settings } = useApp();
  const navigator = useNavigator();
  const { record } = holder;
  const { json } = record;
  const isBoilerAdapter = isKind(record, 'boilerAdapter');
  const knownVersions = versions
    .filter(([, key]) => !isBoilerAdapter || key !== 'boot_fw_version')
    .map(([title, key]) => ({ title, value: readJsonPath(['info', key], json, 'text') }))
    .filter(({ value }) => value);
  const { title, description = '' } = offeredFirmware(record);
  if (!uptime && !knownVersions.length && !title) return null;
  const isOffered = readJsonPath(['firmware_info', 'need_upd'], json, 'boolean') || settings.current.debugEnabled;
  const note = isBoilerAdapter ? translate('Будет обновлено ПО адаптера котла.') : undefined;
  return (
    <Section title={uptime && translate('About device')} look="card">
      {uptime && <Row title={translate('Время работы со старта')} value={uptime} />}
      {knownVersions.map((version) => (
        <Row key={version.title} title={translate(version.title)} value={version.value} />
      ))}
      {isOffered ? (
        <Row
          title={translate('Доступна новая версия ПО')}
          value={translate('Update')}
          description={title}
          help={title ? { title, text: [description, batteryNotice(record)].filter(Boolean).join('\n') } : undefined}
          onPress={() => void updateFirmware(navigator, record, { note, isSingle })}
          id="firmware.offer"
        />
      ) : (
        <Row
          title={translate('Установлена актуальная версия ПО')}
          description={title}
          help={title && description ? { title, text: description } : undefined}
          trailing={
            <span className={styles.done}>
              <Icon name="check" size={20} />
            </span>
          }
          id="firmware.actual"
        />
      )}
    </Section>
  );
});
