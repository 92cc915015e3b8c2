import { observer } from 'mobx-react-lite';
import type { CatalogSection } from '../../core/catalog/settings';
import type { CloudObject } from '../../core/objects/cloudObject';
import { commandFailureText } from '../../core/objects/commandResults';
import type { ObjectStore } from '../../core/objects/objectStore';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import type { Ask, Step } from '../../ui/decide/decision';
import { WideStep } from '../../ui/decide/DecisionPage';
import type { Services } from '../../ui/services';
import { Skeleton } from '../../ui/states/Skeleton';
import { useTaskRunner } from '../../ui/useTaskRunner';
import { ObjectSettings } from '../ObjectSettings';
import styles from './addDevice.module.css';
import {
  addByButton,
  addBySerial,
  additionKey,
  addMeter,
  type AdditionMethod,
  additionMethods,
  portsSection,
} from './methods';
import { SerialStep } from './SerialStep';

/**
 * Guides the user through adding a device to a controller. Resolves to whether the command was sent and not refused.
 */
export async function addDeviceTo({ hub, navigator }: Services, system: CloudObject): Promise<boolean> {
  const isSent = await withOpenControllers(hub.objects, (open) =>
    decide(navigator, (ask) => askForDevice(ask, open(system))),
  );
  return isSent ?? false;
}

/** Keeps controllers open while `run` uses them, so that they take commands and report refusals. */
export async function withOpenControllers<T>(
  objects: ObjectStore,
  run: (open: (system: CloudObject) => CloudObject) => Promise<T>,
): Promise<T> {
  const openCopies = new Map<number, CloudObject>();
  const open = (system: CloudObject) => {
    const openCopy = openCopies.get(system.id);
    if (openCopy) return openCopy;
    const copy = objects.copyObject(system);
    openCopies.set(system.id, copy);
    objects.openObject(copy);
    return copy;
  };
  try {
    return await run(open);
  } finally {
    for (const system of openCopies.values()) objects.closeObject(system);
  }
}

/** The steps of `addDeviceTo` within a longer decision. The controller must be open. */
export async function askForDevice(ask: Ask, system: CloudObject): Promise<boolean> {
  const subtitle = system.name;
  const method = await ask<AdditionMethod>({
    id: `method ${system.id}`,
    title: translate('Addition method'),
    subtitle,
    content: (step) => <MethodStep system={system} step={step} />,
  });
  if (method === 'ports') {
    const section = portsSection(system)!;
    return ask<false>({
      title: section.caption || translate('Configure D1-D5 ports'),
      content: (step) => <PortsStep system={system} section={section} onDone={() => step.answer(false)} />,
    });
  }
  if (method === 'serial')
    await ask<true>({
      title: translate('Add device'),
      subtitle,
      content: (step) => (
        <SerialStep submit={(serial) => addBySerial(system, serial)} onDone={() => step.answer(true)} />
      ),
    });
  return ask<boolean>({
    title: translate('Command sent'),
    canGoBack: false,
    content: (step) => <SentStep system={system} method={method} step={step} />,
  });
}

interface SentStepProps {
  system: CloudObject;
  method: AdditionMethod;
  step: Step<boolean>;
}

/** Confirms the command, which the controller can still refuse after the cloud has accepted it. */
const SentStep = observer(function SentStep({ system, method, step }: SentStepProps) {
  const isRefused = system.hasPathFailed(additionKey);
  return (
    <div className={styles.body}>
      {isRefused ? (
        <p className={styles.error} role="alert">
          {translate('service.add-device.refused')}
        </p>
      ) : (
        <>
          <p>{translate(method === 'meter' ? 'Meter discovery requested' : 'Device addition requested')}</p>
          {method === 'button' && <p>{translate('service.add-device.press')}</p>}
          <p>{translate('service.add-device.done')}</p>
        </>
      )}
      <Button label={translate('Close')} onPress={() => step.answer(!isRefused)} id="add.close" />
    </div>
  );
});

const MethodStep = observer(function MethodStep({ system, step }: { system: CloudObject; step: Step<AdditionMethod> }) {
  const { error, run } = useTaskRunner(commandFailureText, translate('Add device'));
  const methods = additionMethods(system);
  const send = (method: AdditionMethod, addDevice: (system: CloudObject) => Promise<unknown>) =>
    run(
      () => addDevice(system),
      () => step.answer(method),
    );
  const actions = {
    button: {
      label: translate('Add by SET button'),
      icon: 'qelvo-icon-circle-plus',
      onPress: () => send('button', addByButton),
    },
    serial: {
      label: translate('Add device by serial number'),
      icon: 'assets/icons/qr.svg',
      hasChevron: true,
      onPress: () => step.answer('serial'),
    },
    meter: { label: translate('Add meter'), icon: 'qci-meters', onPress: () => send('meter', addMeter) },
    ports: {
      label: translate('Configure D1-D5 ports'),
      icon: 'qci-interface-adapters',
      hasChevron: true,
      onPress: () => step.answer('ports'),
    },
  };
  if (!methods.length) return <p>{catalogText('modules.addObject.deviceNotSupported')}</p>;
  return (
    <div className={styles.body}>
      <ActionList items={methods.map((method) => ({ ...actions[method], id: `add.method.${method}` }))} />
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
    </div>
  );
});

interface PortsStepProps {
  system: CloudObject;
  section: CatalogSection;
  onDone: () => void;
}

const PortsStep = observer(function PortsStep({ system, section, onDone }: PortsStepProps) {
  if (!system.areSettingsLoaded) return <Skeleton kind="settings" />;
  return (
    <WideStep>
      {/* The step's title already shows the caption. */}
      <ObjectSettings object={system} section={{ ...section, caption: '' }} />
      <div className={styles.end}>
        <Button label={translate('Ready')} onPress={onDone} id="add.ready" />
      </div>
    </WideStep>
  );
});
