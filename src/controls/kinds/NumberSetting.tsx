import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nearestAllowed, touchSetpoint } from '../../core/catalog/binding/controlBinding';
import { readableNumber } from '../../core/texts/readableNumber';
import { localBound } from '../../ui/fields/localBound';
import { withUnit, writeNumber } from '../../ui/fields/number';
import { NumberDraft } from '../../ui/fields/numberDraft';
import { NumberView } from '../../ui/fields/NumberEditor';
import { Editing } from '../../ui/frames/editing';
import { EditorPage } from '../../ui/frames/EditorPage';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { Section } from '../../ui/rows/Section';
import { useChange } from '../../ui/rows/useChange';
import styles from '../settings.module.css';
import { bindSetting, type KindProps } from './kind';

/** A number, whose row opens an editor. */
export default observer(function NumberSetting(props: KindProps<'number'>) {
  const { object, control, title } = props;
  const navigator = useNavigator();
  const bound = bindSetting(props, control);
  const { set, hasFailed } = useChange(bound);
  const { value } = bound;
  const shownValue = value ?? (object.areSettingsLoaded ? control.min : undefined);
  // The device itself can be set in finer steps than the app.
  const decimals = control.id === touchSetpoint.id ? 2 : control.precision;
  const save = (number: number) => {
    if (number !== bound.value) set(number);
  };
  const openEditor = () => void navigator.push(NumberPage, { title, control, value, save }, { title });
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={hasFailed}>
      <Row
        title={title}
        value={
          shownValue === undefined ? '—' : withUnit(readableNumber(writeNumber(shownValue, decimals)), control.unit)
        }
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={openEditor}
      />
    </CommandOutline>
  );
});

interface NumberPageProps extends Pick<KindProps<'number'>, 'title' | 'control'> {
  value: number | undefined;
  save: (value: number) => void;
  close: () => void;
}

function NumberPage({ title, control, value, save, close }: NumberPageProps) {
  const { min, max, step, unit } = control;
  const isTouchSetpoint = control.id === touchSetpoint.id;
  const decimals = isTouchSetpoint ? 2 : control.precision;
  const [{ draft, editing }] = useState(() => {
    const draft = new NumberDraft(localBound(value), {
      min,
      max,
      decimals,
      toShown: (stored) => nearestAllowed({ min, max, precision: decimals }, stored),
      emptyValue: min,
    });
    const editing = new Editing({
      read: () => draft.result,
      endTyping: () => draft.endTyping(),
      isValid: () => !draft.problem,
      onBack: (result) => save(result as number),
      close,
    });
    return { draft, editing };
  });
  return (
    <EditorPage title={title} editing={editing} onCancel={close}>
      <Section look="card">
        <div className={styles.editor}>
          <NumberView
            draft={draft}
            range={{ min, max, step, decimals, unit }}
            label={title}
            hasSlider={!isTouchSetpoint}
            hasAutoFocus={isTouchSetpoint}
            onDone={() => editing.back()}
          />
        </div>
      </Section>
    </EditorPage>
  );
}
