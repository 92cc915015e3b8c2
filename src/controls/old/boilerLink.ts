import { readJsonPath } from '../../core/json/read';
import { boilerBus } from '../../core/model/boilerBus';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { translate } from '../../core/texts/translate';
import { explain, type Help } from '../../ui/basics/explain';
import type { AppNavigator } from '../../ui/navigation/navigator';

const stateOf = ({ json }: ObjectRecord, key: string) => readJsonPath(['state', key], json, 'integer');

const lacksBoiler = (adapter: ObjectRecord) => stateOf(adapter, 'link_to_boiler_from__pot_sta_flag') !== 1;
const lacksSystem = (adapter: ObjectRecord) => stateOf(adapter, 'link_to_system') !== 1;
const disconnectedState = 255;
const isSilent = ({ json }: ObjectRecord) => readJsonPath(['lk', 'state'], json, 'integer') === disconnectedState;

/** Whether the boiler is disconnected from its adapter, or the adapter doesn't answer. */
export const isBoilerLost = (adapter: ObjectRecord) => lacksBoiler(adapter) || isSilent(adapter);

/** Whether the boiler or its adapter is disconnected. */
export const hasLostLink = (adapter: ObjectRecord) => isBoilerLost(adapter) || lacksSystem(adapter);

/**
 * Whether the boiler's values are outdated. An adapter from a programme's data may lack the link states, which then
 * count as connected.
 */
export const isOutdated = (adapter: ObjectRecord) =>
  isSilent(adapter) ||
  ['link_to_boiler_from__pot_sta_flag', 'link_to_system'].some((key) => (stateOf(adapter, key) ?? 1) !== 1);

const boilerLostHelp = (adapter: ObjectRecord): Help => ({
  title: translate('Нет связи с котлом'),
  text: translate('У адаптера {} нет связи с котлом', boilerBus(adapter)),
});
const adapterLostHelp = (adapter: ObjectRecord): Help => ({
  title: translate('Нет связи с адаптером {}', boilerBus(adapter)).trim(),
});

export const lostLinkHelp = (adapter: ObjectRecord): Help =>
  lacksBoiler(adapter) && !isSilent(adapter) ? boilerLostHelp(adapter) : adapterLostHelp(adapter);

/** Shows a message for each lost link. */
export function explainLostLink(navigator: AppNavigator, { record }: ObjectHolder): void {
  if (lacksBoiler(record)) void explain(navigator, boilerLostHelp(record));
  if (lacksSystem(record) || isSilent(record)) void explain(navigator, adapterLostHelp(record));
}
