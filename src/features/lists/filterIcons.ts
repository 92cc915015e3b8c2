import { catalogIfLoaded } from '../../core/catalog/catalog';
import { isJsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import type { FilterSource } from '../../core/lists/filters';

type IconTable = Readonly<Record<string, string>>;

/** Parses lines "icon: name name …" into icons by name. */
function parseIcons(lines: string): IconTable {
  const rows = lines.trim().split('\n');
  return Object.fromEntries(
    rows.flatMap((row) => {
      const [icon, names] = row.trim().split(': ') as [string, string];
      return names.split(' ').map((name) => [name, icon]);
    }),
  );
}

const categories = parseIcons(`
  qci-all-systems: systems
  qci-all-analog-sensors: analogSensors
  qci-all-discrete-sensors: discreteSensors
  qci-relay: controlDevices
  qci-all-boilers: boilerAdapters
  qci-touch-memory: tmKeys
  qci-radio-key-fob: radioFobs
  qci-meters: meters
  qci-mixers: mixers
  qci-lora-adapter: loraAdapters
  qci-thermostat: thermostats
  qci-universal-measurement-blocks: measuringBlock8K
  qci-interface-adapters: interfaceAdapters
  qci-battery: batteries
`);

const ports = parseIcons(`
  qci-universal-contact-sensor: 1
  qci-temperature-sensor: 2
  qci-indication-sound: 3
  qci-relay: 4
  qci-battery: 5
  qci-mains-sensor: 6
  qci-current-sensor: 7
  qci-voltage-sensor: 8
  qci-splitter: 9
  qci-radio-signal-4: 10
  qci-lora-adapter: 11
  qci-cloud-connected: 12
`);

const states = parseIcons(`
  qci-cloud-disconnected: noConnection noConnectionWithBoiler
  qci-cloud-connected: connected
  qci-filter-connections: notConnected unstableConnection
  qci-error: error boilerError malfunction cameraError
  qci-warning-triangle: alarm emergencyMode attention
  qelvo-icon-circle-check: norm inOperation cameraReady present
  qelvo-icon-power-off: off relayDisabled objectDisabled
  qelvo-icon-switch: relayEnabled objectEnabled
  qci-lock: contactClosed valveClosed armed
  qelvo-icon-door: contactOpen valveOpen disarmed
  up: opening arming
  down: closing disarming
  qelvo-icon-rotate: connection synchronization initialization addingDevices cameraBusy onCirculation cascadeOperation
  qelvo-icon-history: waitingForData waitingForRequest
  minus: pause onIdle stoppedByDhwPriority stopped
  assets/icons/secur.svg: protectionMode antifreeze
  qci-manual-control: manualMode
  qci-settings: notConfigured
  Wrench: maintenanceRequired
  qci-update-service: updateRequired
  assets/icons/faucet.svg: onDHWTakeOff onDHWHeating dhwPreparation antilegionella
  qci-thermostat: regulation thermostatRequest maintaining standard
  assets/icons/flame.svg: onHeating heatRequestProcessing coolantHeating
  qelvo-icon-sun: summerMode
  qelvo-icon-moon-stars: econom
  assets/icons/main.svg: comfort
  qelvo-icon-bookmark: inMemory
  qelvo-icon-circle-xmark: absent
`);

const groups = parseIcons(`
  qci-warning-triangle: problem
  qci-cloud-disconnected: offline
  qelvo-icon-circle-check: working
  minus: idle
  qelvo-icon-rotate: transition
`);

const iconIn = (icons: IconTable, name: unknown) =>
  Object.hasOwn(icons, String(name)) ? icons[String(name)] : undefined;

export const groupIcon = (group: string): string => iconIn(groups, group) ?? 'qci-filter-status';

/** The icon of a value in a section of the filters. */
export function filterIcon({ names }: FilterSource, section: string, value: string): string {
  const catalog = catalogIfLoaded();
  const iconOf = (type: number | undefined) => (type === undefined ? undefined : catalog?.iconOf(type));
  switch (section) {
    case 'systems':
      return iconOf(readJsonPath([value, 'type'], names, 'integer')) ?? 'qci-system';
    case 'types':
      return iconOf(Number(value)) ?? 'qci-filter-category';
    case 'categories': {
      const category = catalog?.deviceCategories.get(Number(value));
      return (isJsonMap(category) && iconIn(categories, category.plural)) || 'qci-filter-category';
    }
    case 'connections':
      return iconIn(ports, value) ?? 'qci-filter-connections';
    case 'statuses':
      return iconIn(states, catalog?.states.get(Number(value))?.name) ?? 'qci-filter-status';
    default:
      return 'qci-sliders';
  }
}
