import { observer } from 'mobx-react-lite';
import { controllerNames } from '../../core/catalog/binding/facts';
import type { LightObjects } from '../../core/lists/objectLists';
import { translate } from '../../core/texts/translate';
import { TickMenu } from '../../ui/choices/TickMenu';

/** Limits the list to the objects of some controllers. */
export const SystemsMenu = observer(function SystemsMenu({ list }: { list: LightObjects }) {
  const { systems, chosenSystems } = list;
  if (systems.length < 2 && !chosenSystems.size) return null;
  const allTick = {
    id: 'light.systems.all',
    label: translate('All'),
    icon: 'qci-all-systems',
    isOn: !chosenSystems.size,
    onPress: () => list.chooseSystems([]),
  };
  const systemTick = ([id, label]: [number, string]) => {
    const isOn = chosenSystems.has(id);
    const otherIds = [...chosenSystems].filter((other) => other !== id);
    return {
      id: `light.systems.${id}`,
      label,
      icon: 'qci-system',
      isOn,
      onPress: () => list.chooseSystems(isOn ? otherIds : [...otherIds, id]),
    };
  };
  return (
    <TickMenu
      id="light.systems"
      label={translate('Systems')}
      icon="qci-system"
      hasLabel
      isActive={chosenSystems.size > 0}
      sections={() => [{ ticks: [allTick] }, { ticks: [...controllerNames(list.systems)].map(systemTick) }]}
    />
  );
});
