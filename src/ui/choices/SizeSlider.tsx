import { observer } from 'mobx-react-lite';
import { Button } from 'react-aria-components/Button';
import { Slider, SliderThumb, SliderTrack } from 'react-aria-components/Slider';
import { translate } from '../../core/texts/translate';
import { Icon } from '../icons/Icon';
import styles from './SizeSlider.module.css';

interface SizeSliderProps {
  label: string;
  min: number;
  max: number;
  step?: number;
  value: number;
  onChange: (value: number) => void;
  id: string;
}

/** A slider between two buttons for its smallest and largest value. */
export const SizeSlider = observer(function SizeSlider(props: SizeSliderProps) {
  const { label, min, max, step = 1, value, onChange, id } = props;
  return (
    <div className={styles.row}>
      <Button
        className={styles.end!}
        aria-label={translate('Smallest size')}
        onPress={() => onChange(min)}
        data-testid={`${id}.min`}
      >
        <Icon name="assets/icons/grid.svg" size={16} />
      </Button>
      <Slider
        className={styles.slider!}
        aria-label={label}
        minValue={min}
        maxValue={max}
        step={step}
        value={value}
        onChange={onChange}
        data-testid={id}
      >
        <SliderTrack className={styles.track!}>
          <SliderThumb className={styles.thumb!} />
        </SliderTrack>
      </Slider>
      <Button
        className={styles.end!}
        aria-label={translate('Largest size')}
        onPress={() => onChange(max)}
        data-testid={`${id}.max`}
      >
        <Icon name="assets/icons/grid.svg" size={24} />
      </Button>
    </div>
  );
});
