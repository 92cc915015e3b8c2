import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { boardOf, type Port } from '../../../controls/hardware/ports';
import { ObjectLine, UnrenderedLines } from '../../../controls/ObjectLine';
import { ObjectLines } from '../../../controls/ObjectLines';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { commandFailureText } from '../../../core/objects/commandResults';
import { translate } from '../../../core/texts/translate';
import { Segments } from '../../../ui/choices/Segments';
import { LongRows } from '../../../ui/lists/LongRows';
import { useHolder, useNavigator } from '../../../ui/navigation/page';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { EmptyState } from '../../../ui/states/EmptyState';
import { Skeleton } from '../../../ui/states/Skeleton';
import type { TabProps } from '../contents';
import styles from './connection/connection.module.css';
import { devicesOf, isOnPort } from './connection/devices';
import { showDevice } from './connection/DeviceSheet';
import { modelLineOf } from './connection/modelLines';
import { SchemeList } from './connection/schemeList';
import { SchemeView } from './connection/SchemeView';

/** The devices connected to a controller, by port. */
export default observer(function Connection({ object }: TabProps) {
  const { app } = useServices();
  return app.newCabinet.version === 'v4' ? <SchemeFromV4 system={object} /> : <SchemeFromV3 system={object} />;
});

const SchemeFromV4 = observer(function SchemeFromV4({ system }: { system: CloudObject }) {
  const { hub } = useServices();
  const list = useHolder(() => new SchemeList(hub.live.session(), system.id));
  const { isLoaded, failure, items } = list;
  if (failure)
    return <EmptyState icon="alert" title={commandFailureText(failure)} onRetry={() => void list.refresh()} />;
  return isLoaded ? <Scheme system={system} objects={items} /> : <Skeleton kind="list" />;
});

/** A v3 server sends all objects of a controller with it. */
const SchemeFromV3 = observer(function SchemeFromV3({ system }: { system: CloudObject }) {
  if (!system.areSettingsLoaded) return <Skeleton kind="list" />;
  return <Scheme system={system} objects={system.relatedObjects} />;
});

/** The models with a drawing of their ports. */
const drawnModels = ['4.0', 'Vudez', 'Varno'];

const Scheme = observer(function Scheme(props: { system: CloudObject; objects: readonly CloudObject[] }) {
  const { system, objects } = props;
  const navigator = useNavigator();
  const [side, setSide] = useState<Port['side']>('front');
  const [selectedId, setSelectedId] = useState<string>();
  const modelLine = modelLineOf(system.type);
  const port = boardOf(modelLine).ports.find(({ id }) => id === selectedId);
  const devices = devicesOf(system, objects).filter((device) => !port || isOnPort(device, port));
  return (
    <div className={styles.scheme} data-stale={system.isSystemOffline || undefined}>
      {drawnModels.includes(modelLine) && (
        <div className={styles.board}>
          <Segments
            label={translate('scheme.side')}
            options={[
              { value: 'front', label: translate('scheme.front') },
              { value: 'back', label: translate('scheme.back') },
            ]}
            value={side}
            onChange={(chosen: Port['side']) => {
              setSide(chosen);
              setSelectedId(undefined);
            }}
            id="connection.side"
          />
          <SchemeView line={modelLine} side={side} selectedId={selectedId} onSelect={setSelectedId} />
        </div>
      )}
      {devices.length > 0 ? (
        <ObjectLines>
          <Section look="card">
            <UnrenderedLines objects={devices} />
            <LongRows items={devices}>
              {(device) => (
                <ObjectLine
                  key={device.id}
                  object={device}
                  onPress={() => void showDevice(navigator, device, objects)}
                />
              )}
            </LongRows>
          </Section>
        </ObjectLines>
      ) : (
        <EmptyState
          icon="qci-equipment"
          title={port ? translate('scheme.freePort', port.label) : translate('No connected devices')}
        />
      )}
    </div>
  );
});
