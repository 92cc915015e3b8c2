import { observer } from 'mobx-react-lite';
import { largestColumnCount } from '../../core/board/dashboard';
import { translate } from '../../core/texts/translate';
import { SizeSlider } from '../../ui/choices/SizeSlider';
import styles from './ScaleSlider.module.css';
import { useDashboard } from './useDashboard';

/** Sets the size of the board's tiles: larger tiles mean fewer columns. */
export default observer(function ScaleSlider() {
  const dashboard = useDashboard();
  const { columns } = dashboard;
  return (
    <div className={styles.row}>
      <SizeSlider
        label={translate('Size of widgets')}
        min={1}
        max={largestColumnCount}
        value={largestColumnCount + 1 - columns}
        onChange={(size) => dashboard.setColumns(largestColumnCount + 1 - size)}
        id="widgetsViewSwitcher.scaleSlider"
      />
      <span className={styles.count}>{columns}</span>
    </div>
  );
});
