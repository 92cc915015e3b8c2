import { text } from '../source';
import { families } from './families';
import { number, section, select, toggle } from './sections';
import { units } from './units';

const isOn = { path: 'settings.heat_request.enabled', equals: true };

const whileMode = (mode: number) => ({
  visibleWhen: isOn,
  visibleIf: [{ path: 'settings.heat_request.mode', in: [mode] }],
});

/** The settings of a circuit's heat requests to its source. */
export const heatRequest = section('heatRequest', text('heating.request', 'Запрос тепла', 'Heat request'), [
  toggle('request', isOn.path, text('heating.requestSend', 'Запрашивать тепло', 'Ask for heat')),
  toggle(
    'request-cascade',
    'settings.heat_request.source_cascade',
    text('heating.requestCascade', 'У каскада котлов', 'From the boiler cascade'),
    { replacesObject: 'settings.heat_request.source_id', visibleWhen: isOn },
  ),
  {
    id: 'request-source',
    kind: 'object',
    group: 'programs',
    path: 'settings.heat_request.source_id',
    caption: text('heating.requestSource', 'У котлового контура', 'From a boiler circuit'),
    types: [families.boilerCircuit],
    visibleWhen: isOn,
  },
  select(
    'request-mode',
    'settings.heat_request.mode',
    text('heating.requestMode', 'Какую температуру', 'Which temperature'),
    [
      [2, text('heating.requestRequired', 'Нужную контуру', 'What the circuit needs')],
      [1, text('heating.requestMax', 'Наибольшую для контура', 'The highest of the circuit')],
      [3, text('heating.requestFixed', 'Постоянную', 'A fixed one')],
    ],
    { visibleWhen: isOn },
  ),
  number(
    'request-correction',
    'settings.heat_request.correction',
    text('heating.requestCorrection', 'Прибавка к запросу', 'Added to the request'),
    units.celsius,
    [-20, 20, 1],
    { fallback: 0, ...whileMode(2) },
  ),
  number(
    'request-setpoint',
    'settings.heat_request.setpoint',
    text('heating.requestTemperature', 'Температура запроса', 'Requested temperature'),
    units.celsius,
    [20, 90, 1],
    { fallback: 60, ...whileMode(3) },
  ),
]);
