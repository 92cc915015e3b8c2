import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { buildSettings } from '../../platform/buildSettings';
import styles from './HowToUse.module.css';

/** Opens a video outside the app. */
export const HowToUse = observer(function HowToUse() {
  if (!buildSettings.guide) return null;
  return (
    <a
      className={styles.link}
      href={buildSettings.guide}
      target="_blank"
      rel="noreferrer"
      data-testid="login.how_to_use"
    >
      <svg viewBox="0 0 24 24" width="32" height="32" fill="currentColor" aria-hidden="true">
        <path d="M12,20C7.59,20 4,16.41 4,12C4,7.59 7.59,4 12,4C16.41,4 20,7.59 20,12C20,16.41 16.41,20 12,20M12,2A10,10 0 0,0 2,12A10,10 0 0,0 12,22A10,10 0 0,0 22,12A10,10 0 0,0 12,2M10,16.5L16,12L10,7.5V16.5Z" />
      </svg>
      {translate('how_to_use_app')}
    </a>
  );
});
