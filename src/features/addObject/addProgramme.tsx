import { observer } from 'mobx-react-lite';
import { circuitFamilies, createProgramme } from '../../controls/createProgramme';
import { askForObjects } from '../../controls/picker/pickObject';
import { hostedProgrammes } from '../../core/catalog/binding/hostedProgrammes';
import { currentCatalog } from '../../core/catalog/catalog';
import { typeTitle } from '../../core/catalog/typeFacts';
import { isWholeSystem } from '../../core/lists/wholeSystems';
import { mainFirmwareDate } from '../../core/model/mainFirmwareDate';
import { hasCircuits, typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import { catalogText } from '../../core/texts/catalogTexts';
import { translate } from '../../core/texts/translate';
import { ActionList } from '../../ui/choices/ActionList';
import { decide } from '../../ui/decide/decide';
import { useIsShown } from '../../ui/navigation/page';
import { type Services, useServices } from '../../ui/services';
import { loadSystems } from './loadSystems';

/**
 * Adds a programme to one of the account's controllers. Returns whether it was added.
 * @param isShown whether the user is still on the page that asks for it
 */
export async function addProgramme({ hub, navigator }: Services, isShown: () => boolean): Promise<boolean> {
  const systems = await loadSystems(hub.lists);
  if (!isShown()) return false;
  const runsProgrammes = (system: CloudObject) => isWholeSystem(system) && programmesOf(system).length > 0;
  const hosts = systems.filter(runsProgrammes);
  const isAdded = await decide(navigator, async (ask) => {
    const title = catalogText('modules.addObject.programCaption');
    if (systems.length > 0 && hosts.length === 0)
      return ask<false>({ title, content: () => <p>{catalogText('app.noProgramsForSystem')}</p> });
    const question = { kind: 'devices', title: translate('Select system'), accepts: runsProgrammes } as const;
    // If no controller has loaded, the picker tries again.
    const system = hosts.length === 1 ? hosts[0]! : (await askForObjects(ask, question))[0]!;
    return ask<true>({
      id: `type ${system.id}`,
      title,
      subtitle: system.name,
      content: (step) => <TypeStep system={system} onDone={() => step.answer(true)} />,
    });
  });
  return isAdded ?? false;
}

/** The types of programmes that can be added to a controller. */
const programmesOf = (system: CloudObject) =>
  hostedProgrammes(system.type).filter((type) => {
    // Users add a single circuit to a heating programme, not to the controller.
    if (circuitFamilies.includes(typeCode(type).family)) return false;
    return !hasCircuits(type) || supportsCircuits(system);
  });

/** Whether the controller's firmware is new enough for heating with several circuits. */
const supportsCircuits = ({ ownJson }: CloudObject) => mainFirmwareDate(ownJson) >= new Date(2022, 11, 2);

const TypeStep = observer(function TypeStep({ system, onDone }: { system: CloudObject; onDone: () => void }) {
  const services = useServices();
  const isShown = useIsShown();
  const create = async (type: number) => {
    const wording = {
      added: catalogText('modules.addObject.programSuccess'),
      onItsWay: translate('add.programmeOnItsWay'),
      noRoom: translate('add.noRoomForProgramme'),
    };
    const { isAdded, notice } = await createProgramme(services, system, type, wording);
    if (isAdded) void services.hub.lists.reloadOpened();
    // A user who has left sees the new programme in the list, but must be told of a failure.
    if (notice && (isShown() || !isAdded)) services.app.notices.show(notice);
    if (isAdded && isShown()) onDone();
  };
  const catalog = currentCatalog();
  return (
    <ActionList
      items={programmesOf(system).map((type) => ({
        label: catalog.view(type, typeTitle) ?? `0x${type.toString(16)}`,
        icon: catalog.families.get(typeCode(type).family)?.icon,
        onPress: () => create(type),
        id: `add.programme.${type}`,
      }))}
    />
  );
});
