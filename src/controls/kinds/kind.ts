import type { ReactNode } from 'react';
import { bindControl, type ValueControl } from '../../core/catalog/binding/controlBinding';
import type { Control } from '../../core/catalog/controls';
import type { CloudObject } from '../../core/objects/cloudObject';

/** What the view of one kind of control is given. */
export interface KindProps<K extends Control['kind'] = Control['kind']> {
  object: CloudObject;
  control: Extract<Control, { kind: K }>;
  title: string;
  /** Stands under the control, with whatever the user must know about it now. */
  description?: ReactNode;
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
  return isHeld ? Object.create(binding, { isEnabled: { value: false }, whyNot: { value: whyNot } }) : binding;
}
