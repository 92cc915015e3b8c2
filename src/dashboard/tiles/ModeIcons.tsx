import { observer } from 'mobx-react-lite';
import { isModeOn, modesOf } from '../../core/catalog/binding/metrics';
import { catalogText } from '../../core/texts/catalogTexts';
import { ModeIcon } from '../../ui/icons/ModeIcon';
import { controlScale, useTileTextScale } from './look';
import styles from './ModeIcons.module.css';
import { type ModeIconsLook, useTile } from './tile';

/** An icon for each mode of the object; those that are on breathe. */
export const ModeIcons = observer(function ModeIcons({ size, only, id }: ModeIconsLook) {
  const { object } = useTile();
  const scale = controlScale(useTileTextScale());
  const modes = modesOf(object, 'tile').filter(({ icon }) => !only || icon === only);
  return (
    <span className={styles.row} data-testid={id}>
      {modes.map((mode) => {
        const isActive = isModeOn(object, mode);
        const text = `${mode.caption}: ${catalogText(isActive ? 'app.modeOn' : 'app.modeOff')}`;
        return (
          <span key={mode.icon} role="img" aria-label={text} title={text}>
            <ModeIcon name={mode.icon} isActive={isActive} size={size * scale} />
          </span>
        );
      })}
    </span>
  );
});
