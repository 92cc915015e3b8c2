import { observer } from 'mobx-react-lite';
import { availableModes } from '../../core/catalog/binding/modes';
import { ModeOptions } from '../modes/ModeOptions';
import { Block } from './Block';
import { bindSetting, type KindProps } from './kind';

export default observer(function ModesSetting(props: KindProps<'modes'>) {
  const { object, control, title } = props;
  return (
    <Block title={title}>
      <ModeOptions
        bound={bindSetting(props, control)}
        options={availableModes(object, control)}
        id={control.id}
        label={title}
      />
    </Block>
  );
});
