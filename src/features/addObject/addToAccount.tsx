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

type Target = { kind: 'system' } | { kind: 'sensor'; only?: CloudObject };

/** Adds a controller to the account, or a device to one of its controllers. Returns whether it was added. */
export async function addToAccount(services: Services, kind?: Target['kind']): Promise<boolean> {
  const { app, hub, navigator } = services;
  const system = (): Target => ({ kind: 'system' });
  const sensor = async (): Promise<Target> => {
    const systems = await accountSystems(hub.lists);
    return { kind: 'sensor', only: systems?.length === 1 ? systems[0] : undefined };
  };
  const addSystem = async (serial: string) => {
    await app.newCabinet.v3Call('devices/add_system', 'POST', { serial_number: serial });
    app.notices.show({ title: translate('System added'), tone: 'success' });
    void hub.lists.reloadOpened();
  };

  const given = kind && (await (kind === 'system' ? system() : sensor()));
  const isAdded = await withOpenControllers(hub.objects, (open) =>
    decide(navigator, async (ask) => {
      const target =
        given ??
        (await ask<Target>({
          title: translate('Add device'),
          content: (step) => (
            <ActionList
              items={[
                {
                  label: translate('Add system'),
                  icon: 'qci-system',
                  hasChevron: true,
                  onPress: () => step.answer(system()),
                  id: 'add.kind.system',
                },
                {
                  label: translate('Add sensor'),
                  icon: 'qci-equipment',
                  hasChevron: true,
                  onPress: async () => step.answer(await sensor()),
                  id: 'add.kind.sensor',
                },
              ]}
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
      const chosen = target.only ?? (await askForObjects(ask, { kind: 'devices', title, accepts }))[0]!;
      const isSent = await askForDevice(ask, open(chosen));
      if (isSent) void hub.lists.reloadOpened();
      return isSent;
    }),
  );
  return isAdded ?? false;
}
