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
    // Doesn't send an unchanged time: the clock has moved on since it was read, and would be set back.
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
