const levels = ['+2', '+1', '0 (норма)', '-1', '-2'];

/** The settings of a photo camera: key in "config", title, and choices in the order of their codes. */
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

/** The codes that ask a SIM card's operator for the balance. */
export const balanceRequestCodes = [
  { name: '(Tele2)', code: '*105#' },
  { name: '(Beeline)', code: '*102#' },
  { name: '(Megafon/MTC)', code: '*100#' },
] as const;

const hour = 3_600_000;

/** Periods of journals and charts, in milliseconds. The cloud stores the index in this list as the chosen scale. */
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

/** How a controller connects to the cloud, by its stored code. Code 5 is an older form of 4. */
export const cloudModes = [
  'Disable Cloud',
  'Only GSM',
  'Only Wi-Fi',
  'GSM, then Wi-Fi',
  'Wi-Fi, then GSM',
  'Wi-Fi, then GSM',
] as const;

/** What a circuit requests from its heat source, by code. */
export const heatRequestModes = ['Отключен', 'На максимум', 'На требуемую', 'На фиксированную'] as const;
