import { observer } from 'mobx-react-lite';
import { catalogText } from '../../core/texts/catalogTexts';
import type { WallTime } from '../../core/texts/displayTime';
import { translate } from '../../core/texts/translate';
import { Button } from '../basics/Button';
import { CommandOutline } from '../motion/CommandOutline';
import { useNavigator } from '../navigation/page';
import type { BoundRow } from '../rows/PickerRow';
import { Row } from '../rows/Row';
import { useChange } from '../rows/useChange';
import styles from './DateTimeRow.module.css';
import { pickDateTime, presentTime } from './pickDateTime';
import { type TimeKind, timeText } from './timeText';

interface DateTimeRowProps extends BoundRow<WallTime> {
  kind: TimeKind;
}

/** A row that shows a time and opens the wheels for it. A controller's clock also has the button "Now". */
export const DateTimeRow = observer(function DateTimeRow({ title, bound, kind, ...row }: DateTimeRowProps) {
  const navigator = useNavigator();
  const { value, isBusy, isEnabled, whyNot } = bound;
  const textOf = (time: WallTime | undefined) => time && timeText(kind, time);
  const { set, hasFailed } = useChange(bound, textOf);

  const chooseTime = async () => {
    const question = {
      kind,
      title,
      // A getter, so that the open sheet follows the value.
      get value() {
        return bound.value;
      },
    };
    const time = await pickDateTime(navigator, question);
    if (!time) return;
    // Doesn't send an unchanged time: the clock has moved on since it was read, and would be set back.
    if (time.second || textOf(time) !== textOf(bound.value)) set(time);
  };

  return (
    <CommandOutline isBusy={isBusy} hasFailed={hasFailed}>
      <Row
        {...row}
        title={title}
        value={<span className={styles.time}>{textOf(value) ?? translate('Not set')}</span>}
        trailing={
          kind === 'clock' && (
            <Button kind="pill" label={catalogText('app.clockNow')} onPress={() => set(presentTime(kind))} />
          )
        }
        isDisabled={!isEnabled}
        whyNot={whyNot}
        onPress={() => void chooseTime()}
      />
    </CommandOutline>
  );
});
