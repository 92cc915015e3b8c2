import { readJsonPath } from '../json/read';
import { translate } from '../texts/translate';
import { isKind } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

const errorTexts: Readonly<Record<string, string>> = {
  '-3115': 'Заданная уставка вне допустимого диапазона',
  '-3114': 'Неизвестное значение статуса устройства',
  '-3112': 'Насос заблокирован',
  '-3111': 'Устройство неисправно',
  '30000': 'Мощность устройства на пределе',
  '30001': 'Внимание',
  '30002': 'Тревога',
};

export function deviceErrorText(code: number): string {
  return errorTexts[code] ?? String(code);
}

/** What an adapter or a mixer says of its faults, if it says anything. */
export function deviceFault(device: ObjectRecord): { isFault: boolean; text: string } | undefined {
  const isMixer = isKind(device, 'mixerDrive');
  const code = readJsonPath(['state', isMixer ? 'error' : 'error_code'], device.json, 'integer');
  if (code === undefined) return undefined;
  const isFault = code !== 0 && !(isMixer && code === 0x7fff);
  return { isFault, text: isFault ? translate('Error: ') + deviceErrorText(code) : 'Ошибок нет' };
}

/** By their numbers, from 0. */
export const valveDeviceTypes = ['Привод смесительного крана'] as const;

const levels = ['+2', '+1', '0 (норма)', '-1', '-2'];

/** The settings of a photo camera: what stands in "config", the title, and the choices by their numbers. */
export const photoSettings: readonly { key: string; title: string; choices: readonly string[] }[] = [
  {
    key: 'pf_size',
    title: 'Photo size',
    choices: [
      '176 x 144',
      '320 x 240',
      '352 x 288',
      '640 x 480',
      '800 x 600',
      '1024 x 768',
      '1280 x 1024',
      '1600 x 1200',
    ],
  },
  {
    key: 'pf_light',
    title: 'Light',
    choices: ['автовыбор', 'солнечно', 'пасмурно', 'офис (люминесцентные лампы)', 'дом (лампы накаливания)'],
  },
  {
    key: 'pf_effect',
    title: 'Effect',
    choices: [
      'нормальные цвета',
      'антиквариат',
      'преобладание синего',
      'преобладание зеленого',
      'преобладание красного',
      'черно-белое изображение',
      'цветной негатив',
      'черно-белый негатив',
    ],
  },
  {
    key: 'pf_mode',
    title: 'Backlight',
    choices: ['вспышка отключена', 'включена постоянно', 'включается на момент экспозиции'],
  },
  { key: 'pf_brightness', title: 'Brightness', choices: levels },
  { key: 'pf_contrast', title: 'Contrast', choices: levels },
  { key: 'pf_saturation', title: 'Saturation', choices: levels },
];

/** What a SIM card's operator wants to be sent when the user asks for the balance; the last one is the user's own. */
export const balanceRequestCodes = [
  { name: '(Tele2)', code: '*105#' },
  { name: '(Beeline)', code: '*102#' },
  { name: '(Megafon/MTC)', code: '*100#' },
  { name: '(Own Request)', code: '' },
] as const;

const hour = 3_600_000;

/** Periods of journals and charts, in milliseconds. The cloud stores the place in this list as the chosen scale. */
export const intervalPresets: readonly { name: string; duration: number }[] = [
  { name: '20 min.', duration: hour / 3 },
  { name: '1 hour', duration: hour },
  { name: '3 hours', duration: 3 * hour },
  { name: '12 hours', duration: 12 * hour },
  { name: '1 day', duration: 24 * hour },
  { name: '3 days', duration: 3 * 24 * hour },
  { name: '7 days', duration: 7 * 24 * hour },
  { name: '14 days', duration: 14 * 24 * hour },
  { name: '1 month', duration: 30 * 24 * hour },
  { name: '6 months days', duration: 90 * 24 * hour },
  { name: '1 year', duration: 365 * 24 * hour },
];

/** How a controller reaches the cloud, by the number that it stores; 5 is an older form of 4. */
export const cloudModes = [
  'Disable Cloud',
  'Only GSM',
  'Only Wi-Fi',
  'GSM, then Wi-Fi',
  'Wi-Fi, then GSM',
  'Wi-Fi, then GSM',
] as const;

/** What a circuit asks of its heat source, by number. */
export const heatRequestModes = ['Отключен', 'На максимум', 'На требуемую', 'На фиксированную'] as const;

interface HeatingCurve {
  number: number;
  /** Outside temperatures, in tenths of a degree. */
  street: readonly number[];
  /** The coolant's temperature at each of them, in tenths of a degree. */
  agent: readonly number[];
}

export const heatingCurves: readonly HeatingCurve[] = [
  { number: 16, street: [-10, 53, 116, 180], agent: [1030, 828, 611, 377] },
  { number: 15, street: [-40, 16, 73, 130], agent: [1041, 883, 721, 541] },
  { number: 14, street: [-60, 20, 100, 180], agent: [1044, 839, 611, 342] },
  { number: 13, street: [-80, -10, 60, 130], agent: [1031, 870, 695, 480] },
  { number: 12, street: [-120, -20, 80, 180], agent: [1050, 839, 604, 314] },
  { number: 11, street: [-170, -70, 30, 130], agent: [1064, 886, 685, 439] },
  { number: 10, street: [-220, -86, 46, 180], agent: [1061, 846, 605, 303] },
  { number: 9, street: [-270, -136, -3, 130], agent: [1048, 861, 654, 408] },
  { number: 8, street: [-340, -166, 6, 180], agent: [1048, 818, 584, 278] },
  { number: 7, street: [-450, -256, -63, 130], agent: [1023, 848, 624, 353] },
  { number: 6, street: [-450, -240, -30, 180], agent: [917, 737, 532, 254] },
  { number: 5, street: [-450, -256, -63, 130], agent: [776, 663, 504, 313] },
  { number: 4, street: [-450, -240, -30, 180], agent: [668, 562, 418, 243] },
  { number: 3, street: [-450, -256, -63, 130], agent: [556, 473, 380, 262] },
  { number: 2, street: [-450, -240, -30, 180], agent: [446, 376, 307, 228] },
  { number: 1, street: [-450, -256, -63, 130], agent: [315, 289, 260, 223] },
];
