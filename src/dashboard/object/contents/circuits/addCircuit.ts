import { tellFailure } from '../../../../controls/tellFailure';
import { ConnectionFailure, TimeoutFailure } from '../../../../core/api/errors';
import { currentCatalog } from '../../../../core/catalog/catalog';
import type { Notice } from '../../../../core/notices';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { resultCode } from '../../../../core/objects/commandResults';
import { hasRoomForCircuits, noPlace } from '../../../../core/objects/systemCommand';
import { catalogText } from '../../../../core/texts/catalogTexts';
import { translate } from '../../../../core/texts/translate';
import type { Turn } from '../../../../core/turns';
import { pickOption } from '../../../../ui/choices/pickOption';
import type { Services } from '../../../../ui/services';

/** For a boiler, hot water, a mixer and a pump alone. */
const circuitTypes = [0x2007000, 0x2008000, 0x2009000, 0x200a000];

/** Lets the user add a circuit to a heating system. Once the turn is over, nobody waits for the result any more. */
export async function addCircuit(services: Services, programme: CloudObject, turn: Turn): Promise<void> {
  const { app, hub, navigator } = services;
  const { notices, newCabinet } = app;
  if (!hasRoomForCircuits(programme)) return notices.show(resultNotice(noPlace));
  const { families } = currentCatalog();
  const options = circuitTypes.map((type) => {
    const family = families.get(type);
    return { value: type, label: family ? catalogText(family.singular) : `0x${type.toString(16)}`, icon: family?.icon };
  });
  const type = await pickOption(navigator, { title: translate('Add circuit'), options, id: 'service.circuit.type' });
  if (type === undefined || turn.isOver) return;
  try {
    const result = await hub.systemCommands.createProgramme(programme, type);
    if (turn.isOver) return;
    const isOnItsWay = newCabinet.version !== 'v4' && !('code' in result);
    const onItsWay: Notice = { title: catalogText('modules.addObject.circuitSuccess'), tone: 'neutral' };
    notices.show(isOnItsWay ? onItsWay : resultNotice(resultCode(result)));
  } catch (failure) {
    if (turn.isOver) return;
    const isUnknown = failure instanceof TimeoutFailure || failure instanceof ConnectionFailure;
    if (isUnknown) notices.show(resultNotice(undefined));
    else tellFailure(notices, failure);
  }
}

const done = 0;
const alreadyDone = 0x20005;

const refusals = new Map([
  [noPlace, 'app.circuitNoSlots'],
  [0x20001, 'app.commandTimeout'],
  [0x20002, 'app.commandWrongPassword'],
  [0x20003, 'app.commandNotFound'],
  [0x20004, 'app.commandDiscarded'],
  [0x20006, 'app.commandSystemOffline'],
  [0x20007, 'app.commandSynchronizing'],
  [0x20008, 'app.commandNotRegistered'],
  [0x20009, 'app.commandFail'],
  [0x2000a, 'app.commandNeedBattery'],
  [0x30001, 'app.commandBusy'],
]);

/** What the user is told of a new circuit, by the controller's answer. */
export function resultNotice(code: number | undefined): Notice {
  if (code === done || code === alreadyDone) return { title: catalogText('app.circuitAdded'), tone: 'success' };
  if (code === undefined) return { title: catalogText('app.commandNoResult'), tone: 'error' };
  const known = refusals.get(code);
  if (known) return { title: catalogText(known), tone: 'error' };
  const codeText = catalogText('app.commandCode').replace('{code}', `0x${code.toString(16)}`);
  return { title: `${catalogText('app.commandRejected')} (${codeText})`, tone: 'error' };
}
