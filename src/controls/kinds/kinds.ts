import type { Control } from '../../core/catalog/controls';
import { lazy } from '../../ui/navigation/lazy';
import type { KindProps } from './kind';

export type KindView<P extends object> = ReturnType<typeof lazy<P>>;

/** The lazy-loaded view of each kind of control. */
const kinds: { [K in Control['kind']]: KindView<KindProps<K>> } = {
  toggle: lazy(() => import('./ToggleSetting')),
  number: lazy(() => import('./NumberSetting')),
  select: lazy(() => import('./SelectSetting')),
  readout: lazy(() => import('./Readout')),
  range: lazy(() => import('./RangeSetting')),
  text: lazy(() => import('./TextSetting')),
  password: lazy(() => import('./TextSetting')),
  time: lazy(() => import('./TimeSetting')),
  clock: lazy(() => import('./TimeSetting')),
  datetime: lazy(() => import('./TimeSetting')),
  modes: lazy(() => import('./ModesSetting')),
  color: lazy(() => import('./ColorSetting')),
  object: lazy(() => import('./ObjectSetting')),
  objects: lazy(() => import('./ObjectsSetting')),
  circuits: lazy(() => import('./CircuitsSetting')),
  schedule: lazy(() => import('./ScheduleSetting')),
  contacts: lazy(() => import('./ContactsSetting')),
  'boiler-model': lazy(() => import('./BoilerSetting')),
  tariffs: lazy(() => import('./TariffsSetting')),
  geolocation: lazy(() => import('./PlaceSetting')),
  action: lazy(() => import('./ActionSetting')),
  otc: lazy(() => import('./OtcSetting')),
  unknown: lazy(() => import('./UnknownSetting')),
};

/** Shows the options as heating curves, not as their numbers. */
const curveChoice = lazy(() => import('./CurveSetting'));

export function viewOf(control: Control): KindView<KindProps> {
  const isCurve = control.kind === 'select' && control.path.includes('otc.number');
  return (isCurve ? curveChoice : kinds[control.kind]) as KindView<KindProps>;
}
