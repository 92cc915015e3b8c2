import { observer } from 'mobx-react-lite';
import type { Json } from '../../core/json/json';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { Row } from '../../ui/rows/Row';
import { ChosenObject } from './ChosenObject';
import { bindSetting, type KindProps } from './kind';
import { useChoice } from './useChoice';

/** The objects that a setting names. */
export default observer(function ObjectsSetting(props: KindProps<'objects'>) {
  const { object, control, title } = props;
  const { notices } = useApp();
  const bound = bindSetting(props, control);
  const { choose, find } = useChoice(props);
  const ids = idsIn(bound.value);
  const add = async () => {
    const chosen = await choose();
    if (!chosen.length) return;
    const all = [...new Set([...idsIn(bound.value), ...chosen])];
    if (all.length > control.limit)
      notices.show({ title: translate('No more than {} can be chosen', control.limit), tone: 'error' });
    bound.set(all.slice(0, control.limit));
  };
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
      <Row
        title={title}
        value={translate(control.path.endsWith('.sensors') ? 'Add sensors' : 'Add')}
        isDisabled={!bound.isEnabled}
        whyNot={bound.whyNot}
        onPress={() => void add()}
      />
      {ids.map((id) => (
        <ChosenObject
          key={id}
          id={id}
          of={object}
          object={find(id)}
          isEnabled={bound.isEnabled}
          onRemove={() => bound.set(idsIn(bound.value).filter((other) => other !== id))}
        />
      ))}
    </CommandOutline>
  );
});

const idsIn = (value: Json | undefined) =>
  Array.isArray(value) ? value.filter((id) => typeof id === 'number').map(Math.trunc) : [];
