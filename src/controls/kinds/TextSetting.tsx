import { observer } from 'mobx-react-lite';
import { isTextAllowed } from '../../core/catalog/binding/controlBinding';
import { textByteLimit } from '../../core/objects/settingRules';
import { CommittedField } from '../../ui/fields/CommittedField';
import { type InputFilter, limitText } from '../../ui/fields/inputFilters';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { BalanceButton } from '../BalanceButton';
import styles from '../settings.module.css';
import { bindSetting, type KindProps } from './kind';

export default observer(function TextSetting(props: KindProps<'text' | 'password'>) {
  const { object, control, title } = props;
  const bound = bindSetting(props, control);
  const limits = { characters: control.maxLength, bytes: textByteLimit(control.path, object.type) };
  const fit = limitText(limits);
  const filter: InputFilter = (before, after) => fit(before, only(control.allowed, after));
  return (
    <CommandOutline isBusy={bound.isBusy}>
      <CommittedField
        look="row"
        kind={control.kind}
        label={title}
        text={bound.value ?? ''}
        onCommit={(text) => bound.set(text)}
        accepts={(text) => isTextAllowed(control, text, object.type)}
        filter={filter}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        autoComplete={control.kind === 'password' ? 'new-password' : 'off'}
        id={control.id}
      />
      {control.isBalance && (
        <div className={styles.under}>
          <BalanceButton object={object} />
        </div>
      )}
    </CommandOutline>
  );
});

/** Leaves out the characters that the controller doesn't take. */
function only(allowed: RegExp | undefined, after: Parameters<InputFilter>[1]): ReturnType<InputFilter> {
  const clean = (text: string) => (allowed ? [...text].filter((character) => allowed.test(character)).join('') : text);
  const text = clean(after.text);
  if (text === after.text) return after;
  const caret = clean(after.text.slice(0, after.end)).length;
  return { text, start: caret, end: caret };
}
