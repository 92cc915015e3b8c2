import { observer } from 'mobx-react-lite';
import { adapted } from '../../core/bound';
import { conditionsHold } from '../../core/catalog/binding/values';
import { textForm } from '../../core/catalog/members';
import { useApp } from '../../ui/appContext';
import { useNavigator } from '../../ui/navigation/page';
import { OptionRow } from '../../ui/rows/OptionRow';
import { confirmLinkPriority } from '../linkPriority/confirmLinkPriority';
import { showFailure } from '../showFailure';
import { useRequest } from '../useRequest';
import { bindSetting, type KindProps } from './kind';

export default observer(function SelectSetting(props: KindProps<'select'>) {
  const { object, control, title } = props;
  const { notices } = useApp();
  const navigator = useNavigator();
  const request = useRequest(props.request);
  const { options, optionsBy } = control;
  const optionsByPath = optionsBy?.options.get(textForm(object.valueAt(optionsBy.path) ?? ''));
  const shownOptions = (optionsByPath ?? options).filter(({ conditions }) => conditionsHold(object, conditions));
  const bound = bindSetting(props, control);

  const changeLink = async (to: string) => {
    const from = bound.value ?? '';
    if (to === from) return;
    try {
      const { pin_code: pin } = await request('users/settings', 'GET');
      const nameOf = (mode: string) => options.find(({ value }) => value === mode)?.label ?? (mode || '—');
      const change = { from, to, nameOf, pin: String(pin ?? '') };
      // The object takes no change any more if the user has left its page meanwhile.
      if (object.isControllable && (await confirmLinkPriority(navigator, object, change))) bound.set(to);
    } catch (failure) {
      showFailure(notices, failure);
    }
  };
  const isOffered = () => shownOptions.some(({ value }) => value === bound.value);
  const shownBound = adapted(bound, {
    // The cloud's raw value means nothing to the user.
    get value() {
      return isOffered() ? bound.value : undefined;
    },
    set: (to: string) => (control.confirm === 'link-priority' ? void changeLink(to) : bound.set(to)),
  });
  return <OptionRow title={title} bound={shownBound} options={shownOptions} optionId="editor.option" />;
});
