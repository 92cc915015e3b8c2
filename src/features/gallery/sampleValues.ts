/*
 * Provides the values that put a sample object into each preview state, chosen by the kind of its
 * control. The result maps dotted paths to values and changes nothing itself; the gallery writes
 * it into the object. Because the options of a select are checked against the object, the result
 * can differ after other values have been written. A state that a control doesn't define stays
 * undefined, and writing it has no effect.
 */
import { touchSetpoint } from '../../core/catalog/binding/controlBinding';
import { conditionsHold } from '../../core/catalog/binding/values';
import type { Control } from '../../core/catalog/controls';
import type { Json, JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';

/** Values of an object, by their dotted paths. */
type Values = JsonMap;

/** A control's values in each state. A missing entry leaves the object as it is. */
export interface SampleValues {
  usual?: Values;
  /** For the second and third sample object. */
  second?: Values;
  third?: Values;
  empty?: Values;
  minimum?: Values;
  maximum?: Values;
  /** Refers to an object that doesn't exist. */
  unresolved?: Values;
  /** A new value from the device. */
  changed?: Values;
}

/** The circuits related to every sample object. */
export const circuitIds = [1001, 1002] as const;
const [circuit, otherCircuit] = circuitIds;
const missingId = 999_999;

const someMoment = 1_791_511_200;
const seconds = (milliseconds: number) => Math.trunc(milliseconds / 1000);

export function sampleValues(control: Control, object: CloudObject): SampleValues {
  // Has to come before the switch, since this control is of the number kind but keeps its value in
  // two paths.
  if (control.id === touchSetpoint.id) {
    const sum = (base: Json, shift: Json) => ({ 'settings.touchBase': base, 'settings.touchDelta': shift });
    return { usual: sum(21.5, 2), empty: sum(null, null), minimum: sum(0, -2), maximum: sum(99_999.99, 2) };
  }
  // A control without a path of its own gives an empty map, so nothing is written.
  const at = (value: Json): Values => ('path' in control ? { [control.path]: value } : {});
  switch (control.kind) {
    case 'boiler-model':
      return { usual: { 'dashboard.boiler.brand': 1, 'dashboard.boiler.model': 1 } };
    case 'circuits': {
      const { path, field } = control;
      // The second and third values use deeper paths, so they change one circuit and leave the
      // rest of the usual map. The empty state replaces the whole map.
      return {
        usual: { ...at({ [circuit]: { [field]: false } }), 'dashboard.children': [...circuitIds] },
        second: { [`${path}.${circuit}`]: null },
        third: { [`${path}.${otherCircuit}.${field}`]: true },
        empty: at({}),
      };
    }
    case 'contacts': {
      const notifications = Object.fromEntries(control.channels.map((channel) => [channel, false]));
      return { usual: at({ 0: { name: 'До команды', phone: '+79001234567', notifications } }), empty: at({}) };
    }
    case 'range': {
      const { lower, upper, min, max, step } = control;
      // Leaves out the handle that the range doesn't have.
      const both = (low: Json, high: Json) => ({
        ...(lower && { [lower.path]: low }),
        ...(upper && { [upper.path]: high }),
      });
      // The usual handles stand one step inside the limits: 5 to 35 with step 1 gives 6 and 34, so
      // they differ from the minimum and maximum states.
      return {
        usual: both(min + step, max - step),
        empty: both(null, null),
        minimum: both(min, min),
        maximum: both(max, max),
      };
    }
    case 'modes': {
      const [first, last] = ends(control.options);
      // Without options there is no value to choose. With a single option, both ends are that
      // option.
      if (!first || !last) return {};
      const [one, other] = [at(first.value), at(last.value)];
      return { usual: one, second: other, third: other, empty: one, minimum: one, maximum: other };
    }
    case 'select': {
      const { options, optionsBy } = control;
      // Options can depend on another setting. Then the first key and its list are used, and the
      // usual values also write that key, so that the setting and the list agree.
      const [key, firstOptions = []] = optionsBy?.options.entries().next().value ?? [];
      const allOptions = options.length ? options : firstOptions;
      // Only options whose conditions hold count as ends. If none is left, minimum and maximum are
      // empty strings and the other values stay undefined. The usual value below takes the first
      // option without this check.
      const [first, last] = ends(allOptions.filter(({ conditions }) => conditionsHold(object, conditions)));
      const other = last && at(last.value);
      return {
        usual: {
          ...(!options.length && key !== undefined && { [optionsBy!.path]: key }),
          ...(allOptions[0] && at(allOptions[0].value)),
        },
        second: other,
        third: other,
        empty: at(''),
        minimum: at(first?.value ?? ''),
        maximum: at(last?.value ?? ''),
        changed: other,
      };
    }
    case 'readout':
      // Months count from 0, so 10 is November. The usual and changed moments are in local time,
      // but the third is in UTC: 00:15 on 1 January 2027, which is still 2026 in zones west of it.
      return {
        usual: { 'settings.antilegionella.enabled': true, ...at(seconds(new Date(2026, 10, 5, 22, 30).getTime())) },
        second: at(null),
        third: at(seconds(Date.UTC(2027, 0, 1, 0, 15))),
        empty: at(null),
        minimum: at(0),
        maximum: at(someMoment),
        changed: at(seconds(new Date(2026, 10, 6, 1, 45).getTime())),
      };
    case 'time':
    case 'clock':
    case 'datetime':
      return { usual: at(someMoment), empty: at(null), minimum: at(0), maximum: at(someMoment) };
    case 'otc':
      return {
        usual: at([
          { setpoint: 60, outside: -20 },
          { setpoint: 30, outside: 10 },
        ]),
      };
    case 'color':
      return { usual: at('0bc40b') };
    case 'schedule': {
      // One value for each hour of the week, 7 × 24 = 168, or twice as many for the other slot.
      const week = (value: number) => at(Array<Json>(control.slot === 'hour' ? 168 : 336).fill(value));
      const last = Number(control.options.at(-1)?.value);
      // The last option serves as the maximum if it is an integer. A missing or other value gives
      // 0.
      return { usual: week(0), empty: week(0), minimum: week(0), maximum: week(Number.isInteger(last) ? last : 0) };
    }
    case 'objects': {
      const both = at([...circuitIds]);
      return {
        usual: at([circuit]),
        second: both,
        third: both,
        empty: at([]),
        minimum: at([circuit]),
        maximum: both,
        unresolved: at([circuit, missingId]),
      };
    }
    case 'object':
      return {
        usual: at(circuit),
        empty: at(null),
        minimum: at(circuit),
        maximum: at(circuit),
        unresolved: at(missingId),
      };
    case 'number': {
      // The usual value is one step above the minimum, so that it differs from the minimum state:
      // 5 with step 0.5 gives 5.5.
      const { min, max, step } = control;
      const [lowest, highest] = [at(min), at(max)];
      return {
        usual: at(min + step),
        second: lowest,
        third: highest,
        empty: at(null),
        minimum: lowest,
        maximum: highest,
        changed: highest,
      };
    }
    case 'text':
    case 'password': {
      // Tries one Cyrillic letter against the control's pattern. Without a pattern letters are
      // accepted; where they aren't, the usual value has only digits and signs.
      const takesLetters = control.allowed?.test('Д') ?? true;
      const usual = !takesLetters ? '*100#' : control.path === 'customization.unit' ? 'Ед.' : 'До команды';
      return {
        usual: at(usual),
        second: at(''),
        third: at('Длинное значение поля для визуальной проверки'),
        empty: at(''),
        minimum: at('0'),
        maximum: at('Длинное значение для проверки поля'),
        changed: at('Очень длинное значение для проверки отображения текста'),
      };
    }
    case 'toggle': {
      // Some toggles store a status instead of true. With a status the usual state is on, and
      // without one it is off.
      const status = control.onStatuses[0];
      const [off, on] = [at(false), at(status ?? true)];
      return {
        usual: at(status ?? false),
        second: on,
        third: on,
        empty: off,
        minimum: off,
        maximum: on,
        changed: on,
      };
    }
    default:
      return {};
  }
}

/**
 * Both are undefined for an empty list, and the same item for a list of one.
 */
const ends = <T>(list: readonly T[]) => [list[0], list.at(-1)] as const;
