import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { adapted } from '../../core/bound';
import { conditionsHold } from '../../core/catalog/binding/values';
import { textForm } from '../../core/catalog/members';
import { Turns } from '../../core/turns';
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

  const [changes] = useState(() => new Turns());
  const changeLink = async (to: string) => {
    const change = changes.next();
    const from = bound.value ?? '';
    if (to === from) return;
    const { top } = navigator;
    try {
      const { pin_code: pin } = await request('users/settings', 'GET');
      // Only the last choice is asked about, and not over another page.
      if (change.isOver || navigator.top !== top) return;
      const nameOf = (mode: string) => options.find(({ value }) => value === mode)?.label ?? (mode || '—');
      if (await confirmLinkPriority(navigator, object, { from, to, nameOf, pin: String(pin ?? '') })) bound.set(to);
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
  return <OptionRow title={title} bound={shownBound} options={shownOptions} optionId="editor.option" isFramed />;
});
