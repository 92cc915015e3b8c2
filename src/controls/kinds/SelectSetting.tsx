import { observer } from 'mobx-react-lite';
import { conditionsHold } from '../../core/catalog/binding/values';
import { textForm } from '../../core/catalog/members';
import { OptionRow } from '../../ui/rows/OptionRow';
import { bindSetting, type KindProps } from './kind';

export default observer(function SelectSetting(props: KindProps<'select'>) {
  const { object, control, title } = props;
  const { options, optionsBy } = control;
  const other = optionsBy?.options.get(textForm(object.valueAt(optionsBy.path)));
  const shown = (other ?? options).filter(({ conditions }) => conditionsHold(object, conditions));
  return <OptionRow title={title} bound={bindSetting(props, control)} options={shown} />;
});
