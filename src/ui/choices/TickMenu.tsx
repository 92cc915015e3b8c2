import { observer } from 'mobx-react-lite';
import { Header, Menu, MenuItem, MenuSection, MenuTrigger } from 'react-aria-components/Menu';
import { Button } from '../basics/Button';
import { GlassPanel } from '../basics/GlassPanel';
import { Icon } from '../icons/Icon';
import { Popup } from './Popup';
import styles from './TickMenu.module.css';

export interface Tick {
  id: string;
  label: string;
  subtitle?: string;
  count?: number;
  icon: string;
  /** Undefined for an entry that isn't a checkbox. */
  isOn?: boolean;
  onPress: () => void;
}

export interface TickSection {
  title?: string;
  ticks: readonly Tick[];
}

interface TickMenuProps {
  id: string;
  label: string;
  icon: string;
  /** Shows the label beside the icon. */
  hasLabel?: boolean;
  /** Whether any entry is ticked. */
  isActive: boolean;
  /** Observed while the menu is open. */
  sections: () => readonly TickSection[];
  /** The text shown if there are no sections. */
  empty?: string;
}

/** A menu of checkboxes that stays open while the user ticks what a list is to show. */
export function TickMenu({ id, label, icon, hasLabel, isActive, ...content }: TickMenuProps) {
  return (
    <MenuTrigger>
      <Button
        kind={hasLabel ? 'pill' : 'round'}
        icon={icon}
        label={label}
        isSelected={isActive}
        onPress={() => undefined}
        id={`${id}.trigger`}
      />
      <Popup>
        <GlassPanel radius={26} padding={6} hasShadow>
          <Sections label={label} {...content} />
        </GlassPanel>
      </Popup>
    </MenuTrigger>
  );
}

const Sections = observer(function Sections(props: Pick<TickMenuProps, 'label' | 'sections' | 'empty'>) {
  const { label, empty } = props;
  const sections = props.sections();
  if (!sections.length)
    return (
      <>
        <p className={styles.heading}>{label}</p>
        <p className={styles.empty}>{empty}</p>
      </>
    );
  return (
    <Menu className={styles.menu!} aria-label={label} shouldCloseOnSelect={false}>
      {sections.map(({ title, ticks }, at) => (
        <MenuSection
          key={at}
          className={styles.section!}
          selectionMode={ticks.some(({ isOn }) => isOn !== undefined) ? 'multiple' : 'none'}
          selectedKeys={ticks.filter(({ isOn }) => isOn).map((tick) => tick.id)}
        >
          {title && <Header className={styles.title!}>{title}</Header>}
          {ticks.map((tick) => (
            <MenuItem
              key={tick.id}
              id={tick.id}
              className={styles.tick!}
              textValue={tick.label}
              onAction={tick.onPress}
              data-testid={tick.id}
            >
              <Icon name={tick.icon} size={20} />
              <span className={styles.label}>
                {tick.label}
                {tick.subtitle && <small>{tick.subtitle}</small>}
              </span>
              {tick.count !== undefined && <span className={styles.count}>{tick.count}</span>}
              <span className={styles.mark}>{tick.isOn && <Icon name="check" size={18} />}</span>
            </MenuItem>
          ))}
        </MenuSection>
      ))}
    </Menu>
  );
});
