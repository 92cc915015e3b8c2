import { observer } from 'mobx-react-lite';
import { askForDevice, withOpenControllers } from '../../controls/addDevice/addDevice';
import { takesDevices } from '../../controls/addDevice/methods';
import { SerialStep } from '../../controls/addDevice/SerialStep';
import { askForObjects } from '../../controls/picker/pickObject';
import { failureCode, isRefusal } from '../../core/api/errors';
import { isWholeSystem } from '../../core/lists/wholeSystems';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useHub } from '../../ui/appContext';
import { ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import type { Step } from '../../ui/decide/decision';
import type { Services } from '../../ui/services';
import { loadSystems } from './loadSystems';

/** The cloud's error for a controller that the account already has. */
const alreadyAdded = 5005;

/** What to add: a controller, or a device to the account's only controller or one that the user picks. */
type Target = { kind: 'system' } | { kind: 'sensor'; onlySystem?: CloudObject };

const TargetList = observer(function TargetList({ step }: { step: Step<Target> }) {
  const { lists } = useHub();
  const chooseSensor = async () => {
    const systems = await loadSystems(lists);
    step.answer({ kind: 'sensor', onlySystem: systems.length === 1 ? systems[0] : undefined });
  };
  return (
    <ActionList
      items={[
        {
          label: translate('Add system'),
          icon: 'qci-system',
          hasChevron: true,
          onPress: () => step.answer({ kind: 'system' }),
          id: 'add.kind.system',
        },
        {
          label: translate('Add sensor'),
          icon: 'qci-equipment',
          hasChevron: true,
          onPress: chooseSensor,
          id: 'add.kind.sensor',
        },
      ]}
    />
  );
});

/**
 * Adds a controller to the account, or a device to one of its controllers: the user chooses, unless the kind is given.
 * Returns whether it was added.
 */
export async function addToAccount({ app, hub, navigator }: Services, kind?: 'system'): Promise<boolean> {
  /** The number that was last sent without an answer: the cloud may have added the controller. */
  let unansweredSerial: string | undefined;
  const addSystem = async (serial: string) => {
    try {
      await app.newCabinet.v3Call('devices/add_system', 'POST', { serial_number: serial });
    } catch (failure) {
      if (!isRefusal(failure)) unansweredSerial = serial;
      if (failureCode(failure) !== alreadyAdded || serial !== unansweredSerial) throw failure;
    }
    app.notices.show({ title: translate('System added'), tone: 'success' });
    void hub.lists.reloadOpened();
  };

  const isAdded = await withOpenControllers(hub.objects, (open) =>
    decide(navigator, async (ask) => {
      const target: Target = kind
        ? { kind }
        : await ask<Target>({ title: translate('Add device'), content: (step) => <TargetList step={step} /> });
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
