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

/** Shows a time and opens its wheels; a controller's clock can also be set to the phone's at once. */
export const DateTimeRow = observer(function DateTimeRow({ title, bound, kind, ...row }: DateTimeRowProps) {
  const navigator = useNavigator();
  const { value, isBusy, hasFailed, isEnabled, whyNot } = bound;
  const text = value && timeText(kind, value);
  // Equal times are not the same object, so the row remembers what it has set as a text.
  const change = useChange<string>({ value: text, isBusy, hasFailed, isEnabled, set: () => undefined });
  const set = (time: WallTime) => {
    change.set(timeText(kind, time));
    bound.set(time);
  };

  const choose = async () => {
    const question = {
      kind,
      title,
      get value() {
        return bound.value;
      },
    };
    const time = await pickDateTime(navigator, question);
    // A clock has gone on since it was read: whoever has only looked at it would set it back.
    if (time && (time.second || timeText(kind, time) !== (bound.value && timeText(kind, bound.value)))) set(time);
  };

  return (
    <CommandOutline isBusy={isBusy} hasFailed={change.hasFailed}>
      <Row
        {...row}
        title={title}
        value={<span className={styles.time}>{text ?? translate('Not set')}</span>}
        trailing={
          kind === 'clock' && <Button kind="pill" label={translate('Now')} onPress={() => set(presentTime(kind))} />
        }
        isDisabled={!isEnabled}
        whyNot={whyNot}
        onPress={() => void choose()}
      />
    </CommandOutline>
  );
});
