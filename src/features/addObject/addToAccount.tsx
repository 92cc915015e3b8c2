import { observer } from 'mobx-react-lite';
import { askForDevice, withOpenControllers } from '../../controls/addDevice/addDevice';
import { takesDevices } from '../../controls/addDevice/methods';
import { SerialStep } from '../../controls/addDevice/SerialStep';
import { askForObjects } from '../../controls/picker/pickObject';
import { isWholeSystem } from '../../core/lists/wholeSystems';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import type { Services } from '../../ui/services';
import { accountSystems } from './accountSystems';

type Target = { kind: 'system' } | { kind: 'sensor'; onlySystem?: CloudObject };

interface TargetListProps {
  onSystem: () => void;
  onSensor: () => Promise<void>;
}

const TargetList = observer(function TargetList({ onSystem, onSensor }: TargetListProps) {
  return (
    <ActionList
      items={[
        {
          label: translate('Add system'),
          icon: 'qci-system',
          hasChevron: true,
          onPress: onSystem,
          id: 'add.kind.system',
        },
        {
          label: translate('Add sensor'),
          icon: 'qci-equipment',
          hasChevron: true,
          onPress: onSensor,
          id: 'add.kind.sensor',
        },
      ]}
    />
  );
});

/** Adds a controller to the account, or a device to one of its controllers. Returns whether it was added. */
export async function addToAccount(services: Services, kind?: Target['kind']): Promise<boolean> {
  const { app, hub, navigator } = services;
  const systemTarget = (): Target => ({ kind: 'system' });
  const sensorTarget = async (): Promise<Target> => {
    const systems = await accountSystems(hub.lists);
    return { kind: 'sensor', onlySystem: systems?.length === 1 ? systems[0] : undefined };
  };
  const addSystem = async (serial: string) => {
    await app.newCabinet.v3Call('devices/add_system', 'POST', { serial_number: serial });
    app.notices.show({ title: translate('System added'), tone: 'success' });
    void hub.lists.reloadOpened();
  };

  const givenTarget = kind && (await (kind === 'system' ? systemTarget() : sensorTarget()));
  const isAdded = await withOpenControllers(hub.objects, (open) =>
    decide(navigator, async (ask) => {
      const target =
        givenTarget ??
        (await ask<Target>({
          title: translate('Add device'),
          content: (step) => (
            <TargetList
              onSystem={() => step.answer(systemTarget())}
              onSensor={async () => step.answer(await sensorTarget())}
            />
          ),
        }));
      if (target.kind === 'system')
        return ask<true>({
          title: translate('Add system'),
          content: (step) => <SerialStep isSystem submit={addSystem} onDone={() => step.answer(true)} />,
        });
      const accepts = (object: CloudObject) => isWholeSystem(object) && takesDevices(object);
      const title = translate('Select system');
      const system = target.onlySystem ?? (await askForObjects(ask, { kind: 'devices', title, accepts }))[0]!;
      const isSent = await askForDevice(ask, open(system));
      if (isSent) void hub.lists.reloadOpened();
      return isSent;
    }),
  );
  return isAdded ?? false;
}
