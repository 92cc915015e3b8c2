import { observer } from 'mobx-react-lite';
import { ModeIcon } from '../../../controls/modes/ModeIcon';
import { isModeOn, modesOf } from '../../../core/catalog/binding/metrics';
import type { CloudObject } from '../../../core/objects/cloudObject';
import { catalogText } from '../../../core/texts/catalogTexts';
import { controlScale, useTileTextScale } from './look';
import styles from './ModeIcons.module.css';
import { computedValue, type ModeIconsLook, useTile } from './tile';

/** An icon for each mode of the object. Active ones are animated. */
export const ModeIcons = observer(function ModeIcons({ size, onlyIcon, id }: ModeIconsLook) {
  const { object } = useTile();
  const scale = controlScale(useTileTextScale());
  const modes = computedValue(() => shownModes(object, onlyIcon));
  return (
    <span className={styles.row} data-testid={id}>
      {modes.map(({ icon, text, isActive }) => (
        <span key={icon} role="img" aria-label={text} title={text}>
          <ModeIcon name={icon} fallback="pump" isActive={isActive} size={size * scale} />
        </span>
      ))}
    </span>
  );
});

function shownModes(object: CloudObject, onlyIcon: string | undefined) {
  const modes = modesOf(object, 'tile').filter(({ icon }) => !onlyIcon || icon === onlyIcon);
  return modes.map((mode) => {
    const isActive = isModeOn(object, mode);
    const state = catalogText(isActive ? 'app.modeOn' : 'app.modeOff');
    return { icon: mode.icon, text: `${mode.caption}: ${state}`, isActive };
  });
}
