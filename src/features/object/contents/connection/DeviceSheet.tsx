import { observer } from 'mobx-react-lite';
import { showObject } from '../../../../controls/showObject';
import { connectionLabel, mainSoftware, serialNumber, typeTitle } from '../../../../core/catalog/binding/facts';
import { objectStatusText } from '../../../../core/catalog/binding/status';
import { isJsonMap } from '../../../../core/json/json';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { translate } from '../../../../core/texts/translate';
import { Button } from '../../../../ui/basics/Button';
import { SheetFrame } from '../../../../ui/frames/SheetFrame';
import type { AppNavigator } from '../../../../ui/navigation/navigator';
import { Row } from '../../../../ui/rows/Row';
import { Section } from '../../../../ui/rows/Section';
import { OfflineNote } from '../../../../ui/states/OfflineNote';
import styles from './connection.module.css';

/** Shows how a device is connected. From its sheet the user can go on to linked devices. */
export async function showDevice(
  navigator: AppNavigator,
  device: CloudObject,
  objects: readonly CloudObject[],
): Promise<void> {
  let shownDevice: CloudObject | undefined = device;
  while (shownDevice) {
    const choice: Choice | undefined = await navigator.sheet(DeviceSheet, { device: shownDevice, objects });
    if (choice?.isOpened) return showObject(navigator, choice.object);
    shownDevice = choice?.object;
  }
}

interface Choice {
  object: CloudObject;
  /** Whether to open the object's page instead of its sheet. */
  isOpened?: boolean;
}

interface DeviceSheetProps {
  device: CloudObject;
  objects: readonly CloudObject[];
  close: (choice?: Choice) => void;
}

const DeviceSheet = observer(function DeviceSheet({ device, objects, close }: DeviceSheetProps) {
  const facts = [
    [translate('scheme.state'), objectStatusText(device)],
    [catalogText('app.type'), typeTitle(device)],
    [translate('scheme.port'), connectionLabel(device)],
    [translate('scheme.serial'), serialNumber(device)],
    [translate('software.currentVersion'), mainSoftware(device)],
  ];
  const linked = linkedWith(device, objects);
  return (
    <SheetFrame
      title={device.name || (typeTitle(device) ?? '')}
      onCancel={() => close()}
      cancelId="connection.close"
      footer={
        <Button
          label={translate('scheme.open')}
          onPress={() => close({ object: device, isOpened: true })}
          id="connection.open"
        />
      }
    >
      <div className={styles.details}>
        <OfflineNote isShown={false} />
        <dl className={styles.facts}>
          {facts.map(
            ([title, value]) =>
              value && (
                <div key={title}>
                  <dt>{title}</dt>
                  <dd>{value}</dd>
                </div>
              ),
          )}
        </dl>
        {linked.length > 0 && (
          <Section title={translate('scheme.linked')} look="card">
            {linked.map((object) => (
              <Row
                key={object.id}
                title={object.name}
                value={objectStatusText(object)}
                onPress={() => close({ object })}
                id={`connection.linked.${object.id}`}
              />
            ))}
          </Section>
        )}
      </div>
    </SheetFrame>
  );
});

/** The parent, the children and the linked objects of a device. */
function linkedWith(device: CloudObject, objects: readonly CloudObject[]): CloudObject[] {
  const linksOf = ({ ownJson: { links } }: CloudObject) => (isJsonMap(links) ? Object.keys(links).map(Number) : []);
  return objects.filter(
    (other) =>
      other.id !== device.id &&
      !other.isSystem &&
      (other.id === device.parentId ||
        other.parentId === device.id ||
        linksOf(device).includes(other.id) ||
        linksOf(other).includes(device.id)),
  );
}
