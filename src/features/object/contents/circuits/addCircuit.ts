import { circuitFamilies, createProgramme } from '../../../../controls/createProgramme';
import { currentCatalog } from '../../../../core/catalog/catalog';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { hasRoomForCircuits } from '../../../../core/objects/systemCommand';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { translate } from '../../../../core/texts/translate';
import type { Turn } from '../../../../core/turns';
import { pickOption } from '../../../../ui/choices/pickOption';
import type { Services } from '../../../../ui/services';

/** Lets the user add a circuit to a heating programme. Once the turn is over, only a failure is shown. */
export async function addCircuit(services: Services, programme: CloudObject, turn: Turn): Promise<void> {
  const { app, navigator } = services;
  const wording = {
    added: catalogText('app.circuitAdded'),
    onItsWay: catalogText('modules.addObject.circuitSuccess'),
    noRoom: catalogText('app.circuitNoSlots'),
  };
  if (!hasRoomForCircuits(programme)) return app.notices.show({ title: wording.noRoom, tone: 'error' });
  const { families } = currentCatalog();
  const options = circuitFamilies.map((type) => {
    const family = families.get(type);
    return { value: type, label: family ? catalogText(family.singular) : `0x${type.toString(16)}`, icon: family?.icon };
  });
  const type = await pickOption(navigator, { title: translate('Add circuit'), options, id: 'service.circuit.type' });
  if (type === undefined || turn.isOver) return;
  const { notice } = await createProgramme(services, programme, type, wording);
  if (notice && (notice.tone === 'error' || !turn.isOver)) app.notices.show(notice);
}
