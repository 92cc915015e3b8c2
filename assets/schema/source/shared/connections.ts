import { text } from '../source';

/** The connections of devices. Screens don't show the one for the controller's own inputs. */
export const wired = text('Д1–Д5', 'Д1–Д5', 'Д1–Д5');
export const radio = text('радио', '(радио)', '(radio)');
export const lora = text('LoRa', 'LoRa', 'LoRa');
export const rs485 = text('RS-485', 'RS-485', 'RS-485');
export const block8 = text('8К', '8К', '(8-channel block)');

/** The types of most alarm sensors, one for each connection. */
export const byConnection = [
  { model: '001', variant: wired, lines: '004-009 011' },
  { model: '002', variant: radio, config: { indicators: ['battery'] }, lines: '00A-00D 012' },
  { model: '003', variant: block8, lines: '00E-010 013' },
];
