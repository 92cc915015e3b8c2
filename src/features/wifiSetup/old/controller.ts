import type { ModelLine } from '../../../controls/hardware/ports';
import { translate } from '../../../core/texts/translate';
import { buildSettings } from '../../../platform/buildSettings';

/** The controller that is being set up, as far as it is known. */
export interface GuidedController {
  /** The serial number, or the IMEI of an older controller. */
  serial?: string;
  /** Whether the serial number is only an example for that generation. */
  isSample?: boolean;
  line: ModelLine;
}

const serialLength = 12;
const imeiLength = 15;

/** Whether the controller has a serial number, which broadcasts require. */
export const receivesBroadcasts = ({ serial }: GuidedController) => serial?.length === serialLength;

/** The line with the name of the controller's own network. */
export function networkHelp({ serial = '', isSample, line }: GuidedController): string {
  if (serial.length === imeiLength) {
    const end = isSample ? translate('wifiGuide.imeiEnd') : serial.slice(-2);
    return translate('wifiGuide.network', `QelvoControl_v3.2_${end}`);
  }
  if (serial.length !== serialLength) return '';
  const version = serial.endsWith('QC4') ? '4.0' : isSample && !line ? '…' : '3.3';
  const start = isSample ? translate('wifiGuide.serialStart') : serial.slice(0, 2);
  return translate('wifiGuide.network', `qelvoControl_v${version}_${start}`);
}

/** The line with the password of the controller's own network. */
export function passwordHelp({ serial = '', isSample }: GuidedController): string {
  const digits = buildSettings.accessPoint?.passwordDigits;
  const isImei = serial.length === imeiLength;
  if (!digits || (!isImei && serial.length !== serialLength)) return '';
  if (isSample) return translate(isImei ? 'wifiGuide.imeiPassword' : 'wifiGuide.serialPassword', digits);
  return translate('wifiGuide.password', digits + (isImei ? serial.slice(-4) : serial.slice(0, 4)));
}
