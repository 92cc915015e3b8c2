import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { translate } from '../../../core/texts/translate';
import { PhoneNotices } from '../kinds/notification';
import styles from './phones.module.css';

/** The settings of a controller's calls and text messages, among its other notifications. */
export default observer(function PhonesOfSystem({ holder }: HolderProps) {
  return (
    <>
      <p className={styles.about}>
        {translate('phones.settingsFor')} {holder.record.systemName}
      </p>
      <PhoneNotices holder={holder} />
    </>
  );
});
