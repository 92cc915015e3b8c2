/*
 * Turns the error code in a device's state into a fault flag and a translated text. The kind of
 * device decides both which key is read and which codes count as faults; the table of texts is
 * used only for a fault.
 */
import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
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

function deviceErrorText(code: number): string {
  const text = errorTexts[code];
  // A code without an entry is shown as its number, so 42 gives "42".
  return text ? translate(text) : String(code);
}

/** The fault state that an adapter or mixer reports. Undefined if it reports none. */
export function deviceFault(device: ObjectRecord): { isFault: boolean; text: string } | undefined {
  const isMixer = isKind(device, 'mixerDrive');
  const code = readJsonPath(['state', isMixer ? 'error' : 'error_code'], device.json, 'integer');
  if (code === undefined) return undefined;
  // For a mixer 0x7fff, which is 32767, means no fault, as 0 does; for other devices it is a fault
  // like any other code.
  const isFault = code !== 0 && !(isMixer && code === 0x7fff);
  return { isFault, text: isFault ? translate('Error: ') + deviceErrorText(code) : translate('Ошибок нет') };
}
