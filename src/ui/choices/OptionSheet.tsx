import { SheetFrame } from '../frames/SheetFrame';
import { ChoiceList } from './ChoiceList';
import styles from './OptionSheet.module.css';
import type { OptionQuestion } from './pickOption';

export default function OptionSheet(props: OptionQuestion<unknown> & { close: (value?: unknown) => void }) {
  const { title, options, value, describe, id, close } = props;
  return (
    <SheetFrame title={title} onCancel={() => close()}>
      <div className={styles.options}>
        <ChoiceList
          label={title}
          options={describe ? options.map((option) => ({ ...option, description: describe(option.value) })) : options}
          value={value}
          onChoose={close}
          autoFocus
          id={id}
        />
      </div>
    </SheetFrame>
  );
}
