import { observer } from 'mobx-react-lite';
import type { Option } from '../choices/ChoiceList';
import type { AppNavigator } from '../navigation/navigator';
import { Wheel, Wheels } from './Wheel';
import { useWheelValue, WheelSheet } from './WheelSheet';

export interface WheelQuestion<T> {
  title: string;
  options: readonly Option<T>[];
  /** If this is a getter, the open sheet follows it. */
  value?: T;
  /** A button that turns the wheel to a value. */
  shortcut?: Option<T>;
}

const WheelPicker = observer(function WheelPicker<T>(props: WheelQuestion<T> & { close: (value?: T) => void }) {
  const { title, options, value = options[0]?.value, shortcut, close } = props;
  const { shownValue: shownOption, turn, save } = useWheelValue<T | undefined>(value, close);
  return (
    <WheelSheet
      title={title}
      shortcuts={shortcut && [{ label: shortcut.label, onPress: () => turn(shortcut.value) }]}
      onSave={save}
      onCancel={() => close()}
    >
      <Wheels>
        <Wheel
          label={title}
          texts={options.map((option) => option.label)}
          index={options.findIndex((option) => option.value === shownOption)}
          onTurn={(index) => turn(options[index]!.value)}
          id="picker.wheel"
        />
      </Wheels>
    </WheelSheet>
  );
});

/** Asks for an option on a wheel. Undefined if it was left unchanged or cancelled. */
export function pickFromWheel<T>(navigator: AppNavigator, question: WheelQuestion<T>): Promise<T | undefined> {
  return navigator.sheet(WheelPicker, question as WheelQuestion<unknown>) as Promise<T | undefined>;
}
