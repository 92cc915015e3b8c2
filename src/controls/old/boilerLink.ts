import { readJsonPath } from '../../core/json/read';
import { boilerBus } from '../../core/model/old/boilerBus';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { explain, type Help } from '../../ui/basics/explain';
import type { AppNavigator } from '../../ui/navigation/navigator';

const connected = 1;
const silentState = 255;

/** The links of a boiler's adapter. One from a programme's data may lack those to boiler and controller. */
function linksOf({ json }: ObjectRecord) {
  const integerAt = (...path: string[]) => readJsonPath(path, json, 'integer');
  return {
    boilerLink: integerAt('state', 'link_to_boiler_from__pot_sta_flag'),
    controllerLink: integerAt('state', 'link_to_system'),
    isSilent: integerAt('lk', 'state') === silentState,
  };
}

/** Whether the boiler is disconnected from its adapter, or the adapter doesn't answer. */
export function isBoilerLost(adapter: ObjectRecord): boolean {
  const { boilerLink, isSilent } = linksOf(adapter);
  return isSilent || boilerLink !== connected;
}

/** Whether the boiler or its adapter is disconnected. */
export const hasLostLink = (adapter: ObjectRecord): boolean =>
  isBoilerLost(adapter) || linksOf(adapter).controllerLink !== connected;

/** Whether the boiler's values are outdated. Here, missing links count as connected. */
export function isOutdated(adapter: ObjectRecord): boolean {
  const { boilerLink = connected, controllerLink = connected, isSilent } = linksOf(adapter);
  return isSilent || boilerLink !== connected || controllerLink !== connected;
}

const boilerLostHelp = (adapter: ObjectRecord): Help => ({
  title: translate('Нет связи с котлом'),
  text: translate('У адаптера {} нет связи с котлом', boilerBus(adapter)),
});
const adapterLostHelp = (adapter: ObjectRecord): Help => ({
  title: translate('Нет связи с адаптером {}', boilerBus(adapter)).trim(),
});

export function lostLinkHelp(adapter: ObjectRecord): Help {
  const { boilerLink, isSilent } = linksOf(adapter);
  return boilerLink !== connected && !isSilent ? boilerLostHelp(adapter) : adapterLostHelp(adapter);
}

/** Shows a message for each lost link. */
export function explainLostLink(navigator: AppNavigator, { record }: ObjectHolder): void {
  const { boilerLink, controllerLink, isSilent } = linksOf(record);
  if (boilerLink !== connected) void explain(navigator, boilerLostHelp(record));
  if (controllerLink !== connected || isSilent) void explain(navigator, adapterLostHelp(record));
}
