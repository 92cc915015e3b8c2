import { adapted, type Bound } from '../../core/bound';
import { bindControl, type ValueControl } from '../../core/catalog/binding/controlBinding';
import type { Control } from '../../core/catalog/controls';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectQuestion } from '../picker/pickObject';

/** Replacements for the cloud in galleries. */
export interface SettingHelpers {
  pickObject?: (question: ObjectQuestion) => Promise<readonly CloudObject[] | undefined>;
  request?: CloudRequest;
}

export type CloudRequest = (path: string, method: string, params?: JsonMap) => Promise<JsonMap>;

type ControlOf<K, C = Control> = C extends Control ? ([K & C['kind']] extends [never] ? never : C) : never;

export interface KindProps<K extends Control['kind'] = Control['kind']> extends SettingHelpers {
  object: CloudObject;
  control: ControlOf<K>;
  title: string;
  /** Whether something outside the control prevents a change. */
  isDisabled: boolean;
  /** Shown on a tap while the control can't be changed. */
  whyNot?: string;
}

/** Binds a control; the binding is disabled if the setting is. */
export function bindSetting<C extends ValueControl>(
  { object, isDisabled, whyNot }: Pick<KindProps, 'object' | 'isDisabled' | 'whyNot'>,
  control: C,
): ReturnType<typeof bindControl<C>> {
  const binding = bindControl(object, control);
  return isDisabled ? adapted(binding, { isEnabled: false, whyNot }) : binding;
}

/** Converts a bound value to the type that a field expects. */
export function convert<A, B>(bound: Bound<A>, read: (value: A) => B | undefined, write: (value: B) => A): Bound<B> {
  return adapted(bound, {
    get value() {
      const { value } = bound;
      return value === undefined ? undefined : read(value);
    },
    set: (value: B) => bound.set(write(value)),
  });
}
