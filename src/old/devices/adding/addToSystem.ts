import { pickSystem, systemsQuery } from '../../../controls/old/pickSystem';
import { parseObjectRecord } from '../../../core/model/old/records/parse';
import { SystemRecord } from '../../../core/model/old/records/systems';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import type { AppNavigator } from '../../../ui/navigation/navigator';
import type { Services } from '../../../ui/services';
import MeterSearchPage from './MeterSearchPage';
import PortGuidePage from './PortGuidePage';
import type { GuidedPort } from './portGuides';
import SensorInputsPage from './SensorInputsPage';
import SerialNumberPage from './SerialNumberPage';

/** Adds a device to an old-cabinet controller, which the user chooses if there are several. */
export async function addToSystem({ app, navigator }: Pick<Services, 'app' | 'navigator'>): Promise<void> {
  const { top } = navigator;
  const systems = await app.oldCabinet.legacyListItems('objects/list', { start: 0, amount: 2, filter: systemsQuery });
  // On a slow network, the user may have moved on or tapped again.
  if (navigator.top !== top) return;
  const add = (system: SystemRecord) => addDevice(navigator, system);
  const onlySystem = systems.length === 1 ? parseObjectRecord(systems[0]) : undefined;
  if (onlySystem instanceof SystemRecord) await add(onlySystem);
  else await pickSystem(navigator, add);
}

type AddingMethod = 'serial' | 'meter' | 'inputs' | Exclude<GuidedPort, 'adapter'>;

/** Resolves to true once the device is added, or the user says that it is ready. */
async function addDevice(navigator: AppNavigator, system: SystemRecord): Promise<boolean | undefined> {
  const method = await pickOption<AddingMethod>(navigator, {
    title: translate('Add device'),
    options: [
      { value: 'serial', label: translate('Adding by S/N'), icon: 'assets/icons/qr.svg' },
      { value: 'ext', label: translate('EXT Port'), icon: 'qci-interface-adapters' },
      { value: 'meter', label: translate('Counter'), icon: 'qci-meters' },
      { value: 'keys', label: translate('Touch memory key'), icon: 'qci-touch-memory' },
      { value: 'radio', label: translate('Radio port'), icon: 'qci-lora-adapter' },
      { value: 'temperature', label: translate('Датчики температуры'), icon: 'qci-temperature-sensor' },
      { value: 'inputs', label: translate('System embedded sensor'), icon: 'qci-contact-sensor-splitter-8' },
    ],
    id: 'add.way',
  });
  switch (method) {
    case undefined:
      return undefined;
    case 'serial':
      return navigator.push(SerialNumberPage, { system });
    case 'meter':
      await navigator.push(MeterSearchPage, { system });
      return undefined;
    case 'inputs':
      return navigator.push(SensorInputsPage, { system });
    default:
      return navigator.push(PortGuidePage, { port: method, record: system });
  }
}
