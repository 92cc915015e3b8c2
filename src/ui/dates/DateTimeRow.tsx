import { observer } from 'mobx-react-lite';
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
  const { value, isBusy, hasFailed, isEnabled, whyNot } = bound;
  const text = value && timeText(kind, value);
  // `useChange` compares values by identity, so it gets the times as texts.
  const textChange = useChange<string>({ value: text, isBusy, hasFailed, isEnabled, set: () => undefined });
  const setTime = (time: WallTime) => {
    textChange.set(timeText(kind, time));
    bound.set(time);
  };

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
    const isUnchanged = bound.value && timeText(kind, bound.value) === timeText(kind, time);
    if (time.second || !isUnchanged) setTime(time);
  };

  return (
    <CommandOutline isBusy={isBusy} hasFailed={textChange.hasFailed}>
      <Row
        {...row}
        title={title}
        value={<span className={styles.time}>{text ?? translate('Not set')}</span>}
        trailing={
          kind === 'clock' && <Button kind="pill" label={translate('Now')} onPress={() => setTime(presentTime(kind))} />
        }
        isDisabled={!isEnabled}
        whyNot={whyNot}
        onPress={() => void chooseTime()}
      />
    </CommandOutline>
  );
});
