import { text } from '../source';
import { general, section } from './common';

/** The switch that every on-off device has; `on` is the state that means "on". */
export const onOff = (on: number) => ({
  onStatuses: [on],
  lockedStatuses: [],
  payloadKey: 'status',
  command: 23,
});

export const relaySettings = [
  section('general', general, [
    {
      id: 'mode',
      kind: 'select',
      path: 'settings.global.mode',
      caption: text('relay.mode', 'Режим работы', 'Operation'),
      options: [
        { value: 0, label: text('relay.modeSwitch', 'Включение и выключение', 'On and off') },
        { value: 1, label: text('relay.modePulse', 'Импульс', 'Pulse') },
      ],
    },
    {
      id: 'duration',
      kind: 'number',
      path: 'settings.duration',
      caption: text('relay.duration', 'Длительность импульса', 'Pulse length'),
      unit: text('units.seconds', 'с', 's'),
      min: 1,
      max: 3600,
      step: 1,
      visibleWhen: { path: 'settings.global.mode', equals: 1 },
    },
  ]),
];
