import { deviceStates } from '../../model/old/records/devices';
import { translate } from '../../texts/translate';

/** The name of a state, and its colour if it is drawn. */
export interface LineState {
  text: string;
  colour?: string;
  /** The colour of its mark in the legend, if it differs. */
  legendColour?: string;
  /** Whether it is drawn only while the value isn't 0. */
  needsValue?: boolean;
}

export interface HistoryLine {
  name: string;
  colour: string;
  /** A scale of the line's own, instead of the main one. */
  scale?: 'percent' | 'pressure' | 'flow';
  unit?: string;
  decimals?: number;
  isFilled?: boolean;
  /** The colour of readings outside the sensor's limits, if it differs. */
  alarmColour?: string;
  /** For a line that records states: the states by their codes. */
  states?: ReadonlyMap<number, LineState>;
  /** The state that all other codes stand for. */
  otherState?: LineState;
  /** The colours of its marks in the legend, if they don't follow the state. */
  marks?: readonly string[];
  /** Whether states fill the plot's height, behind the lines, instead of a lane. */
  isTall?: boolean;
  /** Whether it is only on or off, as told by the state's code or the value. */
  isSwitched?: boolean;
  /** Whether the line shows the controller's errors, and nothing while there is none. */
  isErrors?: boolean;
}

/** The lines of one object, by the cloud's numbers. */
export type LineTable = ReadonlyMap<number, HistoryLine>;

export const circuitCoolantLine = 7;
export const boilerCoolantLine = 2;
export const boilerErrorLine = 9;
export const mixerTemperatureLine = 5;

const red = '#FF3B30';
const green = '#34C759';
const yellow = '#FFCC00';
const orange = '#FF9500';
const blue = '#007AFF';
const grey = '#8E8E93';
const palette = [blue, orange, green, red, '#AF52DE', '#5AC8FA', '#FF2D55', '#5856D6', yellow, '#A2845E'];
/** The opacity of states over the plot, in hexadecimal. */
const strong = '96';
const faint = '60';

const value = (name: string, colour: string, details: Partial<HistoryLine> = {}): HistoryLine => ({
  name,
  colour,
  ...details,
});

type Rows = readonly (readonly [code: number, text: string, colour?: string])[];

const lane = (name: string, rows: Rows, details: Partial<HistoryLine> = {}): HistoryLine => ({
  name,
  colour: grey,
  states: new Map(rows.map(([code, text, colour]) => [code, { text, colour: colour && colour + strong }])),
  ...details,
});

const errors = (): HistoryLine => ({
  name: '',
  colour: red,
  states: new Map([[0, { text: '' }]]),
  otherState: { text: translate('Error on'), colour: red + strong },
  isErrors: true,
});

const onOff = (off: string, on: string, offColour?: string): HistoryLine => ({
  ...lane('', [[0, off, offColour]]),
  otherState: { text: on, colour: blue + strong },
});

/** The mark in the legend has the same colour in both states. */
const blueOnOff = (off: string, on: string): HistoryLine => {
  const line = onOff(off, on);
  return { ...line, states: new Map([[0, { text: off, legendColour: line.otherState!.colour }]]) };
};

/** Has no text while the valve stands still. */
const movement = (name: string): HistoryLine => blueOnOff('', name);

export const numberedLine = (index: number): HistoryLine =>
  value(translate('Величина {}', index), palette[index % palette.length] ?? blue, { unit: '°', decimals: 1 });

export const plainLine = (name: string, colour: string): LineTable => new Map([[1, value(name, colour)]]);

/** For a sensor that measures a single quantity. */
export const readingLine = (name: string): LineTable =>
  new Map([[1, value(name, '#0BC40B', { isFilled: true, alarmColour: '#FF0000' })]]);

export const floorLine = (): LineTable => new Map([[1, value(translate('Пол'), '#2196F3', { isFilled: true })]]);

export const signalLine = (name: 'GSM' | 'Wi-Fi'): HistoryLine =>
  value(name, name === 'GSM' ? orange : blue, { isFilled: true, unit: '%' });

const heatingModes = (): Rows => [
  [0, translate('Summer'), '#4CBB17'],
  [1, translate('Economy'), '#569AD4'],
  [2, translate('Standart'), '#FFAE00'],
  [3, translate('Comfort'), '#F22222'],
  [4, translate('Temporary'), '#4CBB17'],
  [5, translate('Schedule'), '#D3D4D3'],
  [6, translate('Mixed'), '#4CBB17'],
  [7, translate('Отключен'), '#505050'],
  [8, translate('On request'), '#9966CC'],
];

const circuitStates = (): Rows => [
  [0, translate('Init'), '#7E57C2'],
  [1, translate('Error'), '#FF0000'],
  [2, translate('Disabled'), '#474A51'],
  [3, translate('Manual mode'), '#FF4F00'],
  [16, translate('Malfinction'), '#FE28A2'],
  [17, translate('Antifreeze'), '#0047AB'],
  [18, translate('Antilegionella'), '#388E3C'],
  [19, translate('Summer mode'), '#8D6E63'],
  [20, translate('Поддерживается'), '#00BFFF'],
  [21, translate('В работе'), '#734222'],
  [22, translate('Требуется обслуживание'), '#F984E5'],
  [23, translate('Отключено'), '#505050'],
  [24, translate('Приор. ГВС'), '#50F050'],
  [25, translate('Запрос на тепло'), '#F0F050'],
  [26, translate('Работа в каскаде'), '#F984E5'],
  [27, translate('Пригот. ГВС'), '#A0A0A0'],
  [28, translate('Защита'), '#8B008B'],
  [29, translate('Держим минимум'), '#480082'],
  [30, translate('Ожидание запроса'), '#F7943C'],
];

/** The lines of a heating circuit or thermostat programme. Without a mixer (`isDirect`), heating has other texts. */
export function circuitLines(isDirect: boolean): Map<number, HistoryLine> {
  const heating = isDirect
    ? onOff(translate('Нет нагрева'), translate('Нагрев'), '#999999')
    : onOff(translate('Heating off on legend'), translate('Heating on'), '#999999');
  const lines: [number, HistoryLine][] = [
    [1, lane('', heatingModes())],
    [3, lane('', circuitStates())],
    [4, value(translate('Величина {}', 4), red)],
    [5, value(translate('Set point'), yellow)],
    [6, value(translate('Величина {}', 6), red)],
    [circuitCoolantLine, value(translate('Coolant'), red)],
    [9, value(translate('Coolant'), red)],
    [11, value(translate('Фактическая'), green)],
    [13, value(translate('Улица'), blue)],
    [15, heating],
    [17, onOff(translate('Pump off'), translate('Pump on'), '#999999')],
  ];
  return new Map([...lines, ...[2, 8, 10, 12, 14, 16, 18].map((index) => [index, errors()] as const)]);
}

/** The lines of the programme that controls all circuits. */
export function groupLines(): LineTable {
  const isOn = (name: string) => {
    const rows: Rows = [
      [0, translate('No'), '#D1D1D6'],
      [1, translate('Yes'), blue],
    ];
    return lane(name, rows, { otherState: { text: '-' } });
  };
  const degrees = { unit: '°', decimals: 1 };
  return new Map([
    [1, lane(translate('Heating mode'), heatingModes())],
    [3, lane(translate('State'), circuitStates())],
    [5, value(translate('Air setpoint'), orange, degrees)],
    [7, value(translate('Actual temperature'), '#29B6F6', degrees)],
    [9, value(translate('Coolant'), red, degrees)],
    [11, value(translate('Air'), '#00FFFF', degrees)],
    [13, value(translate('Street'), '#4682B4', degrees)],
    [15, isOn(translate('Circuit heating'))],
    [17, isOn(translate('Circuit circulation'))],
  ]);
}

export const boilerLines = (): LineTable =>
  new Map([
    [boilerCoolantLine, value(translate('Coolant'), red)],
    [3, value(translate('DHW temp'), '#795548')],
    [4, value(translate('DHW flow'), blue, { scale: 'flow' })],
    [5, value(translate('Pressure'), '#000000', { scale: 'pressure' })],
    [1, blueOnOff(translate('Heating off on legend'), translate('Heating on'))],
    [6, value(translate('Set point'), '#F1AD32' + strong)],
    [boilerErrorLine, errors()],
  ]);

export const mixerLines = (): LineTable =>
  new Map([
    [1, movement(translate('close'))],
    [2, movement(translate('open'))],
    [
      3,
      lane('', [
        [0, translate('Init'), '#7E57C2'],
        [1, translate('Protection mode'), '#607D8B'],
        [2, translate('Поддерживается'), '#0BC40B'],
        [3, translate('Pause'), '#8E8E93'],
        [4, translate('Malfunction mode'), '#FF28A2'],
      ]),
    ],
    [4, value(translate('Setpoint_onLegend'), yellow)],
    [mixerTemperatureLine, value(translate('Temperature'), red)],
    [7, value('P', orange)],
    [8, value('I', blue)],
    [9, value('D', blue)],
    [10, value(translate('Sum'), green)],
  ]);

export const mixingUnitLines = (): LineTable =>
  new Map([
    [4, value(translate('Set point'), '#F1AD32', { unit: '°' })],
    [5, value(translate('Coolant'), red, { unit: '°' })],
    [11, value(translate('Output'), '#686CFC', { unit: ' %', scale: 'percent' })],
    [12, value(translate('Position'), '#00AD32', { unit: ' %', scale: 'percent' })],
    [
      3,
      lane('', [
        [1, translate('Аварийный'), '#FF0000'],
        [2, translate('Поддержание'), '#0BC40B'],
        [3, translate('Пауза'), '#D3D4D3'],
        [4, translate('Режим защиты'), '#FF0000'],
        [255, translate('Нет связи'), '#D3D4D3'],
      ]),
    ],
    [2, value(translate('Coolant'), red, { unit: '°' })],
  ]);

const adapterStates = () =>
  lane('', [
    [1, translate('В работе'), '#0BC40B'],
    [2, translate('Остановлен'), '#FBB301'],
    [3, translate('Ощибка'), '#FF0000'],
    [4, translate('Внимание'), '#EB42EB'],
    [255, translate('Нет связи'), '#D3D4D3'],
  ]);

const output = () => value(translate('Выход'), '#0000C8', { unit: '%' });
const input = () => value(translate('Вход'), '#00AD32', { unit: translate(' Вт') });

export const pwmLines = (): LineTable =>
  new Map([
    [1, output()],
    [2, input()],
    [3, adapterStates()],
    [7, errors()],
  ]);

export function voltageLines(): LineTable {
  // The cloud records errors among the values.
  const { states, otherState } = errors();
  return new Map([
    [1, output()],
    [2, { ...input(), states, otherState }],
    [3, adapterStates()],
    [4, value(translate('Выход'), '#F1AD32', { states, otherState })],
  ]);
}

export function meterLines(meter: 'energy' | 'power'): LineTable {
  if (meter === 'energy')
    return new Map([[1, value(translate('Потребление'), '#512DA8', { unit: translate(' кВт·ч') })]]);
  const power = { unit: translate(' кВт'), decimals: 2 };
  return new Map([
    [2, value(translate('Мощность A'), '#FBC02D', power)],
    [3, value(translate('Мощность B'), '#388E3C', power)],
    [4, value(translate('Мощность C'), '#D32F2F', power)],
    [5, value(translate('Полная мощность'), '#1976D2', power)],
  ]);
}

const contactCodes = [0, 1, 2, 3, 4, 5, 8, 9, 10, 11, 12, 13, 30, 31, 88];
/** One code for each of the two states. */
const usualContactCodes = [5, 10];
const undrawnContactCode = 11;
const contactCodesWithValue = [0, 1, 2, 3, 4, 13];
/** The line of a sensor that has only two states, each with a name and a colour. */
export const contactLine = (
  name: string,
  stateOf: (code: number) => { text: string; colour: string },
): HistoryLine => ({
  name,
  colour: grey,
  states: new Map(
    contactCodes.map((code): [number, LineState] => {
      const { text, colour } = stateOf(code);
      if (code === undrawnContactCode) return [code, { text }];
      return [code, { text, colour: colour + faint, needsValue: contactCodesWithValue.includes(code) }];
    }),
  ),
  otherState: { text: translate('Нет связи') },
  marks: usualContactCodes.map((code) => stateOf(code).colour + faint),
  isTall: true,
});

const switched = (name: string, off: LineState, on: LineState): HistoryLine => ({
  name,
  colour: grey,
  states: new Map([
    [deviceStates.off, off],
    [deviceStates.on, on],
  ]),
  otherState: { text: translate('Нет связи') },
  isTall: true,
  isSwitched: true,
});

/** The line of an output, which can also be in a pulse, in error or disconnected, whatever value comes with it. */
export function outputLine(name: string): HistoryLine {
  const on = { text: translate('On'), colour: green + faint };
  const line = switched(name, { text: translate('Off'), colour: `${grey}30` }, on);
  const error = { text: translate('Error'), colour: red + faint };
  const states = new Map(line.states)
    .set(deviceStates.pulse, on)
    .set(deviceStates.error, error)
    .set(deviceStates.offline, { text: translate('Нет связи') });
  return { ...line, states };
}

export function flameLine(isInverted: boolean): HistoryLine {
  const off = { text: translate('Off') };
  const on = { text: translate('On'), colour: orange + faint };
  return isInverted ? switched(translate('Flame'), on, off) : switched(translate('Flame'), off, on);
}

/** The lines of the boiler that an older heating programme controls. */
export const heaterLines = (): LineTable =>
  new Map([
    [1, flameLine(false)],
    [boilerCoolantLine, value(translate('Coolant body'), red)],
    [3, value(translate('DHW temp.'), '#795548')],
    [4, value(translate('DHW flow'), blue, { scale: 'flow' })],
    [5, value(translate('Pressure'), '#000000', { scale: 'pressure' })],
    [boilerErrorLine, { ...errors(), isTall: true }],
  ]);
