import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Slider, SliderThumb, SliderTrack } from 'react-aria-components/Slider';
import { largestColumnCount } from '../../core/board/dashboard';
import { translate } from '../../core/texts/translate';
import { Icon } from '../../ui/icons/Icon';
import { useDashboard } from '../useDashboard';
import styles from './ScaleSlider.module.css';

const id = 'widgetsViewSwitcher.scaleSlider';

/** The size of the board's tiles: further right they are larger, and the columns fewer. */
export default observer(function ScaleSlider() {
  const dashboard = useDashboard();
  const { columns } = dashboard;
  return (
    <div className={styles.row}>
      <Button
        className={styles.end!}
        aria-label={translate('Smallest widgets')}
        onPress={() => dashboard.setColumns(largestColumnCount)}
        data-testid={`${id}.min`}
      >
        <Icon name="assets/icons/grid.svg" size={16} />
      </Button>
      <Slider
        className={styles.slider!}
        aria-label={translate('Size of widgets')}
        minValue={1}
        maxValue={largestColumnCount}
        value={largestColumnCount + 1 - columns}
        onChange={(size) => dashboard.setColumns(largestColumnCount + 1 - size)}
        data-testid={id}
      >
        <SliderTrack className={styles.track!}>
          <SliderThumb className={styles.thumb!} />
        </SliderTrack>
      </Slider>
      <Button
        className={styles.end!}
        aria-label={translate('Largest widgets')}
        onPress={() => dashboard.setColumns(1)}
        data-testid={`${id}.max`}
      >
        <Icon name="assets/icons/grid.svg" size={24} />
      </Button>
      <span className={styles.count}>{columns}</span>
    </div>
  );
});
