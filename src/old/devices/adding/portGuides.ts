import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { buildSettings } from '../../../platform/buildSettings';

/** "adapter" means the radio network of a LoRa adapter. */
export type GuidedPort = 'ext' | 'keys' | 'radio' | 'temperature' | 'adapter';

export interface GuideStep {
  text: string;
  /** A port on the controller's board, its button "УСТ", or a radio sensor with a magnet. */
  picture?: { port: string } | 'set' | 'magnet';
  /** Whether the step has a button that presses "УСТ" remotely. */
  hasSetButton?: boolean;
}

export interface PortGuide {
  title: string;
  /** The devices that can be connected. */
  devices?: string;
  heading?: string;
  steps: GuideStep[];
  video?: string;
  help: string;
}

const { videos } = buildSettings;

/** Instructions for connecting new devices to a port of the controller, or to a LoRa adapter. */
export function portGuide(port: GuidedPort, record: ObjectRecord): PortGuide {
  const isLora = isKind(record, 'system14726');
  const setStep: GuideStep = { text: translate('ports.pressSet'), picture: 'set', hasSetButton: true };
  switch (port) {
    case 'ext':
      return {
        title: translate('EXT Port'),
        devices: isLora ? translate('ports.ext.devicesLora') : translate('ports.ext.devices'),
        steps: [
          { text: translate('ports.ext.connect'), picture: { port: 'ext' } },
          setStep,
          { text: translate('ports.ext.done') },
        ],
        video: videos?.ext,
        help: translate('ports.ext.help'),
      };
    case 'keys':
      return {
        title: translate('Touch memory key'),
        steps: [
          { text: translate('ports.keys.connect'), picture: { port: 't3' } },
          setStep,
          { text: translate('ports.keys.master') },
          { text: translate('ports.keys.more') },
        ],
        video: videos?.keys,
        help: translate('ports.keys.help'),
      };
    case 'radio':
    case 'adapter':
      return {
        title: isLora ? translate('Порт «Lora»') : translate('Radio port'),
        devices: isLora ? undefined : translate('ports.radio.devices'),
        steps: [
          { text: translate('ports.radio.battery') },
          setStep,
          { text: translate('ports.radio.magnet'), picture: 'magnet' },
          { text: translate('ports.radio.done') },
        ],
        video: videos?.radio,
        help: translate('ports.radio.help'),
      };
    case 'temperature':
      return {
        title: translate('Датчики температуры'),
        heading: isLora ? translate('ports.temperature.howLora') : translate('ports.temperature.how'),
        steps: [
          {
            text: isLora ? translate('ports.temperature.connectLora') : translate('ports.temperature.connect'),
            picture: { port: 't1' },
          },
          { text: translate('ports.temperature.done') },
        ],
        help: isLora ? translate('ports.temperature.helpLora') : translate('ports.temperature.help'),
      };
  }
}
