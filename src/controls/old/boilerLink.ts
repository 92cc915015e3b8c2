import { readJsonPath } from '../../core/json/read';
import { boilerBus } from '../../core/model/boilerBus';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { translate } from '../../core/texts/translate';
import { explain, type Help } from '../../ui/basics/explain';
import type { AppNavigator } from '../../ui/navigation/navigator';

const stateOf = ({ json }: ObjectRecord, key: string) => readJsonPath(['state', key], json, 'integer');

export const isBoilerLost = (adapter: ObjectRecord) => stateOf(adapter, 'link_to_boiler_from__pot_sta_flag') !== 1;
const isAdapterLost = (adapter: ObjectRecord) => stateOf(adapter, 'link_to_system') !== 1;

/** Whether the boiler doesn't talk to its adapter, or the adapter not to the controller. */
export const hasLostLink = (adapter: ObjectRecord) => isBoilerLost(adapter) || isAdapterLost(adapter);

export const boilerLostHelp = (adapter: ObjectRecord): Help => ({
  title: translate('Нет связи с котлом'),
  text: translate('У адаптера {} нет связи с котлом', boilerBus(adapter)),
});
export const adapterLostHelp = (adapter: ObjectRecord): Help => ({
  title: translate('Нет связи с адаптером {}', boilerBus(adapter)).trim(),
});

/** Explains each link that is lost in a message of its own. */
export function explainLostLink(navigator: AppNavigator, { record }: ObjectHolder): void {
  if (isBoilerLost(record)) void explain(navigator, boilerLostHelp(record));
  if (isAdapterLost(record)) void explain(navigator, adapterLostHelp(record));
}
