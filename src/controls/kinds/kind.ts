import { adapted, type Bound } from '../../core/bound';
import { bindControl, type ValueControl } from '../../core/catalog/binding/controlBinding';
import type { Control } from '../../core/catalog/controls';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectQuestion } from '../picker/pickObject';

/** What galleries bring in place of the cloud. */
export interface SettingHelpers {
  pickObject?: (question: ObjectQuestion) => Promise<readonly CloudObject[] | undefined>;
  request?: CloudRequest;
}

export type CloudRequest = (path: string, method: string, params?: JsonMap) => Promise<JsonMap>;

type ControlOf<K, C = Control> = C extends Control ? ([K & C['kind']] extends [never] ? never : C) : never;

/** What the view of one kind of control is given. */
export interface KindProps<K extends Control['kind'] = Control['kind']> extends SettingHelpers {
  object: CloudObject;
  control: ControlOf<K>;
  title: string;
  /** Something outside the control keeps the user from changing it. */
  isHeld: boolean;
  /** What a tap on the held control says. */
  whyNot?: string;
}

/** The control's binding, which also minds what holds the whole row. */
export function bindSetting<C extends ValueControl>(
  { object, isHeld, whyNot }: Pick<KindProps, 'object' | 'isHeld' | 'whyNot'>,
  control: C,
): ReturnType<typeof bindControl<C>> {
  const binding = bindControl(object, control);
  return isHeld ? adapted(binding, { isEnabled: false, whyNot }) : binding;
}

/** The same value in the form in which a field of the kit wants it. */
export function convert<A, B>(bound: Bound<A>, read: (value: A) => B | undefined, write: (value: B) => A): Bound<B> {
  return adapted(bound, {
    get value() {
      const { value } = bound;
      return value === undefined ? undefined : read(value);
    },
    set: (value: B) => bound.set(write(value)),
  });
}
