import { rethrowAsDoubt } from '../../../core/api/errors';
import { translate } from '../../../core/texts/translate';
import { pickOption } from '../../../ui/choices/pickOption';
import type { Services } from '../../../ui/services';

/** The types of circuits that can be added, each with the text keys of its name and its use. */
const circuitTypes = [
  ['boiler_circuit', 'Контур котла', 'Нужен для поддержания режима работы котла.'],
  ['dhw_tank_circuit', 'Контур бойлера ГВС', 'Нужен для приготовления горячей воды.'],
  ['mixer_circuit_low_temp', 'Смесительный контур', 'Нужен для управления 2х, 3х, 4х-ходовым клапаном подмеса'],
  ['direct_circuit_high_temp', 'Прямой контур', 'Нужен для управления контуром с одним насосом'],
] as const;

/**
 * Lets the user add a circuit to the programme of all circuits. It appears once the controller has created it. Rejects if
 * the request fails.
 */
export async function askToAddCircuit({ app, navigator }: Services, programmeId: number): Promise<void> {
  const type = await pickOption(navigator, {
    title: translate('Add circuit'),
    options: circuitTypes.map(([value, name, use]) => ({
      value,
      label: translate(name),
      description: translate(use),
    })),
    id: 'circuit.type',
  });
  if (!type) return;
  const params = { root_id_object: programmeId, program_type: type };
  await app.oldCabinet.legacyRequest('task/add_program_3x_system', { params, quiet: true }).catch(rethrowAsDoubt);
  app.notices.show({ title: translate('Запрос на добавление контура отправлен.'), tone: 'success' });
}
