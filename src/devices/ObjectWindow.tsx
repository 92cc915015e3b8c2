import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import type { HolderProps } from '../controls/showRecord';
import { bind } from '../core/bound';
import { deviceAddressLabel } from '../core/model/deviceAddress';
import { kindName } from '../core/model/kinds';
import type { ObjectRecord } from '../core/model/records/objectRecord';
import { deviceFlag, setDeviceFlag } from '../core/objects/deviceFlags';
import { translate } from '../core/texts/translate';
import { useHub } from '../ui/appContext';
import { TitleBar } from '../ui/frames/TitleBar';
import { useHolder } from '../ui/navigation/page';
import { PageFrame } from '../ui/navigation/PageFrame';
import { ConnectionScope } from '../ui/rows/ConnectionScope';
import { Row } from '../ui/rows/Row';
import { Section } from '../ui/rows/Section';
import { SwitchRow } from '../ui/rows/SwitchRow';

/** A device of the old cabinet: what and where it is, and whether its events go to the journal. */
interface ObjectWindowProps {
  record: ObjectRecord;
  /** In place of what the object's kind shows. */
  Content?: ComponentType<HolderProps>;
}

export default observer(function ObjectWindow({ record: listed }: ObjectWindowProps) {
  const { objects } = useHub();
  const { holder } = useHolder(() => {
    const holder = objects.holderOf(listed);
    let stop = () => {};
    return { holder, open: () => void (stop = holder.follow()), close: () => stop() };
  });
  const { record } = holder;
  const journal = bind(
    () => deviceFlag(holder.record, 'journal'),
    (isOn) => setDeviceFlag(holder, 'journal', isOn),
  );
  return (
    <PageFrame bar={<TitleBar title={holder.name} />}>
      <ConnectionScope isOnline={record.connectionStatus !== 0} isOwnSystem={false}>
        <Section look="card">
          <Row title={kindName(record)} value={deviceAddressLabel(record)} />
          <SwitchRow title={translate('Journal')} bound={journal} needsConnection id="device.journal" />
        </Section>
      </ConnectionScope>
    </PageFrame>
  );
});
