import { block8, wired } from '../shared/connections';
import { valueSensor } from '../shared/sensors';
import { units } from '../shared/units';
import { family, text } from '../source';
import { stateCodes } from '../states';

export default family(
  valueSensor(
    {
      code: 0x100b,
      class: 'pressure',
      name: {
        singular: text('pressure.name', 'Датчик давления', 'Pressure sensor'),
        plural: text('pressure.plural', 'Датчики давления', 'Pressure sensors'),
      },
      icon: 'pressure-sensor',
      config: { widget: { kind: 'discrete', extended: true, unit: units.bar, active: [stateCodes.alarm] } },
      types: [
        { model: '001', variant: wired, lines: '003-008 00C' },
        { model: '002', variant: block8, lines: '009-00B 00D' },
      ],
    },
    {
      caption: text('overview.pressure', 'Давление', 'Pressure'),
      unit: units.bar,
      precision: 1,
      limits: [0, 10, 0.1],
    },
  ),
);
