import { radio } from '../shared/connections';
import { general, select, section, toggle } from '../shared/sections';
import { stateSensor } from '../shared/sensors';
import { size } from '../shared/tiles';
import { family, text } from '../source';
import { stateCodes } from '../states';

const rotated = text('camera.rotate', 'Поворачивать снимок', 'Rotate the picture');

export default family(
  stateSensor(
    {
      code: 0x1020,
      class: 'camera',
      name: {
        singular: text('camera.name', 'Фотокамера', 'Photo camera'),
        plural: text('camera.plural', 'Фотокамеры', 'Photo cameras'),
      },
      icon: 'photo-camera',
      config: {
        photos: true,
        shot: { command: 48 },
        settings: [
          section('general', general, [
            toggle('rotate', 'settings.rotate.enabled', rotated),
            select(
              'angle',
              'settings.rotate.angle',
              text('camera.angle', 'Угол поворота', 'Angle'),
              [
                [90, '90°'],
                [180, '180°'],
                [270, '270°'],
              ],
              { visibleWhen: { path: 'settings.rotate.enabled', equals: true } },
            ),
          ]),
        ],
      },
      presets: [
        { preset: 1, size: size.small },
        { preset: 2, size: size.wide },
      ],
      types: [
        { model: '001', lines: '003' },
        { model: '002', variant: radio, config: { indicators: ['battery'] }, lines: '004' },
      ],
    },
    [stateCodes.cameraError],
  ),
);
