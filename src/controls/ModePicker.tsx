import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Button } from 'react-aria-components/Button';
import { Menu, MenuItem, MenuTrigger } from 'react-aria-components/Menu';
import { Popover } from 'react-aria-components/Popover';
import { bindControl } from '../core/catalog/binding/controlBinding';
import { modeControlOf, modeName } from '../core/catalog/binding/modes';
import type { ModeOption } from '../core/catalog/controls';
import type { CloudObject } from '../core/objects/cloudObject';
import { catalogText } from '../core/texts/catalogTexts';
import { useApp } from '../ui/appContext';
import { Icon } from '../ui/icons/Icon';
import { CommandOutline } from '../ui/motion/CommandOutline';
import { useBack } from '../ui/navigation/page';
import { textWidth } from '../ui/theme/textWidth';
import { mayCommand } from './commands';
import styles from './ModePicker.module.css';

interface ModePickerProps {
  object: CloudObject;
  options: readonly ModeOption[];
  /** Begins the identifiers: "dashboard.command.33.2". */
  id?: string;
}

/** The name of the working mode; a tap offers the others. */
export const ModePicker = observer(function ModePicker({ object, options, id }: ModePickerProps) {
  const { notices } = useApp();
  const [isOpen, setOpen] = useState(false);
  const control = modeControlOf(object);
  if (!control || !options.length) return null;
  const binding = bindControl(object, control);
  const { value } = binding;
  const label = options.find((option) => option.value === value)?.label ?? modeName(object, value) ?? '—';
  const longestWord = Math.max(...label.split(' ').map((word) => textWidth(word, 700)));
  const choose = (mode: number) => {
    if (mode !== value && mayCommand(object, notices, { control })) binding.set(mode);
  };
  return (
    <CommandOutline isBusy={binding.isBusy}>
      <MenuTrigger isOpen={isOpen} onOpenChange={(open) => setOpen(open && mayCommand(object, notices, { control }))}>
        <Button
          className={styles.chip!}
          aria-label={`${catalogText('global.objectMode')}: ${label}`}
          data-testid={id && `${id}.mode`}
        >
          <span className={styles.label} style={{ '--word': longestWord }}>
            {label}
          </span>
          <Icon name="down" size={16} />
        </Button>
        <Popover className={styles.popup!} placement="bottom end" offset={4} containerPadding={8}>
          <LeaveByBack close={() => setOpen(false)} />
          <Menu
            aria-label={catalogText('global.objectMode')}
            selectionMode="single"
            selectedKeys={value === undefined ? [] : [value]}
            onAction={(mode) => choose(Number(mode))}
          >
            {options.map((option) => (
              <MenuItem
                key={option.value}
                id={option.value}
                className={styles.option!}
                textValue={option.label}
                data-testid={id && `${id}.mode.${option.value}`}
              >
                <span className={styles.mark}>{option.value === value && <Icon name="check" size={18} />}</span>
                {option.label}
              </MenuItem>
            ))}
          </Menu>
        </Popover>
      </MenuTrigger>
    </CommandOutline>
  );
});

function LeaveByBack({ close }: { close: () => void }) {
  useBack(close);
  return null;
}
