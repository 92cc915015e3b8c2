import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { mayCommand } from '../../../controls/commands';
import { bindControl } from '../../../core/catalog/binding/controlBinding';
import { modeControlOf, modeName } from '../../../core/catalog/binding/modes';
import type { ModeOption } from '../../../core/catalog/controls';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { useApp } from '../../../ui/appContext';
import { PopupMenu } from '../../../ui/choices/PopupMenu';
import { Icon } from '../../../ui/icons/Icon';
import { CommandOutline } from '../../../ui/motion/CommandOutline';
import { wordWidth } from '../../../ui/theme/textWidth';
import styles from './ModePicker.module.css';

interface ModePickerProps {
  object: CloudObject;
  options: readonly ModeOption[];
  /** The prefix of the test ids: "dashboard.command.33.2". */
  id?: string;
}

/** Shows the object's working mode, and opens a menu to change it. */
export const ModePicker = observer(function ModePicker({ object, options, id }: ModePickerProps) {
  const { notices } = useApp();
  const control = modeControlOf(object);
  if (!control || !options.length) return null;
  const binding = bindControl(object, control);
  const { value } = binding;
  const label = options.find((option) => option.value === value)?.label ?? modeName(object, value) ?? '—';
  const choose = (mode: number) => {
    if (mode !== value && mayCommand(object, notices, { control })) binding.set(mode);
  };
  return (
    <CommandOutline isAround isBusy={binding.isBusy} hasFailed={binding.hasFailed}>
      <PopupMenu
        label={catalogText('global.objectMode')}
        mayOpen={() => mayCommand(object, notices, { control })}
        button={
          <Button
            className={styles.chip!}
            aria-label={`${catalogText('global.objectMode')}: ${label}`}
            data-testid={id && `${id}.mode`}
          >
            <span className={styles.label} style={{ '--word': wordWidth(label, 700) }}>
              {label}
            </span>
            <Icon name="down" size={16} />
          </Button>
        }
        groups={[
          options.map((option) => ({
            id: `${id}.mode.${option.value}`,
            label: option.label,
            isSelected: option.value === value,
            onPress: () => choose(option.value),
          })),
        ]}
      />
    </CommandOutline>
  );
});
