import { text } from '../source';

const unit = (name: string, ru: string, en: string) => text(`units.${name}`, ru, en);

export const units = {
  celsius: unit('celsius', '°C', '°C'),
  percent: unit('percent', '%', '%'),
  volt: unit('v', 'В', 'V'),
  ampere: unit('a', 'А', 'A'),
  kilowatt: unit('kilowatt', 'кВт', 'kW'),
  kilowattHour: unit('kwh', 'кВт·ч', 'kWh'),
  bar: unit('bar', 'бар', 'bar'),
  ppm: unit('ppm', 'ppm', 'ppm'),
  ohm: unit('ohm', 'Ом', 'Ω'),
  dbm: unit('dbm', 'дБм', 'dBm'),
  literPerMinute: unit('literPerMinute', 'л/мин', 'l/min'),
  seconds: unit('seconds', 'с', 's'),
  minute: unit('minute', 'мин', 'min'),
  hour: unit('hour', 'ч', 'h'),
  kelvin: text('app.unitKelvin', 'К', 'K'),
};
