import { observer } from 'mobx-react-lite';
import { isModeOn, modesOf } from '../../core/catalog/binding/metrics';
import { objectStatus } from '../../core/catalog/binding/status';
import { catalogText } from '../../core/texts/catalogTexts';
import { ModeIcon } from '../../ui/icons/ModeIcon';
import { controlScale, useTileTextScale } from './look';
import styles from './ModeIcons.module.css';
import { type ModeIconsLook, useTile } from './tile';

/** An icon for each mode of the object; those that are on breathe. Of an object out of reach nobody knows. */
export const ModeIcons = observer(function ModeIcons({ size, only, id }: ModeIconsLook) {
  const { object } = useTile();
  const scale = controlScale(useTileTextScale());
  const isOffline = objectStatus(object).name === 'noConnection';
  const modes = modesOf(object, 'tile').filter(({ icon }) => !only || icon === only);
  return (
    <span className={styles.row} data-testid={id}>
      {modes.map((mode) => {
        const isActive = !isOffline && isModeOn(object, mode);
        const state = isOffline ? '—' : catalogText(isActive ? 'app.modeOn' : 'app.modeOff');
        const text = `${mode.caption}: ${state}`;
        return (
          <span key={mode.icon} role="img" aria-label={text} title={text}>
            <ModeIcon name={mode.icon} isActive={isActive} size={size * scale} />
          </span>
        );
      })}
    </span>
  );
});
