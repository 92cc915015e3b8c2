import { observer } from 'mobx-react-lite';
import { deviceNames } from '../../core/catalog/binding/deviceNames';
import { notifyUnsent } from '../../core/catalog/binding/write';
import type { Json } from '../../core/json/json';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { useDoubleTapGuard } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import styles from '../settings.module.css';
import { ChooseRow, ChosenObject, RemoveButton } from './ChosenObject';
import { bindSetting, type KindProps } from './kind';
import { useChoice } from './useChoice';

/** A setting that refers to several objects. */
export default observer(function ObjectsSetting(props: KindProps<'objects'>) {
  const { object, control, title } = props;
  const { notices } = useApp();
  const bound = bindSetting(props, control);
  const { chooseObjects, findObject } = useChoice(props);
  const ids = idsIn(bound.value);
  const names = deviceNames(ids.flatMap((id) => findObject(id) ?? []));
  useDoubleTapGuard(ids.length);
  /** Changes the list as it is when the command is sent: others may have changed it by then. */
  const edit = (change: (ids: number[]) => number[]) => {
    const { command, payloadKey, path } = control;
    const send = async () => object.queueEdit(command, payloadKey, path, (stored) => change(idsIn(stored)));
    notifyUnsent(object, send());
  };
  const add = async () => {
    const chosenIds = await chooseObjects();
    if (!chosenIds.length) return;
    const addTo = (before: number[]) => [...new Set([...before, ...chosenIds])];
    if (addTo(idsIn(bound.value)).length > control.limit)
      notices.show({ title: translate('No more than {} can be chosen', control.limit), tone: 'error' });
    edit((before) => addTo(before).slice(0, control.limit));
  };
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed} label={title}>
      <Row title={title} isDisabled={!bound.isEnabled} />
      {ids.map((id) => (
        <ChosenObject
          key={id}
          id={id}
          owner={object}
          object={findObject(id)}
          name={names.get(id)}
          removeButton={
            <RemoveButton
              id={id}
              object={findObject(id)}
              name={names.get(id)}
              isEnabled={bound.isEnabled}
              onRemove={() => edit((before) => before.filter((other) => other !== id))}
            />
          }
        />
      ))}
      {!ids.length && <p className={styles.none}>—</p>}
      <ChooseRow
        label={translate(control.path.endsWith('.sensors') ? 'Add sensors' : 'Add')}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void add()}
      />
    </CommandOutline>
  );
});

const idsIn = (value: Json | undefined) =>
  Array.isArray(value) ? value.filter((id) => typeof id === 'number').map(Math.trunc) : [];
