import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { adapted } from '../../core/bound';
import { notifyUnsent } from '../../core/catalog/binding/write';
import { commandFailureText } from '../../core/objects/commandResults';
import { StaleAnswer } from '../../core/turns';
import { useIsShown } from '../../ui/navigation/page';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import styles from '../settings.module.css';
import { bindSetting, type KindProps } from './kind';

/** A switch. Its row says why the last change wasn't sent, unless it has taken effect after all. */
export default observer(function ToggleSetting(props: KindProps<'toggle'>) {
  const { object, control, title } = props;
  const binding = bindSetting(props, control);
  const isShown = useIsShown();
  const [refusal, setRefusal] = useState<{ isOn: boolean; reason: string }>();
  const set = (isOn: boolean) => {
    setRefusal(undefined);
    // A second change waits for the first one.
    if (!binding.canSend) return binding.set(isOn);
    const sent = binding.send(isOn).catch((failure: unknown) => {
      if (failure instanceof StaleAnswer || !isShown()) throw failure;
      setRefusal({ isOn, reason: commandFailureText(failure) });
    });
    notifyUnsent(object, sent);
  };
  const reason = refusal && refusal.isOn !== binding.value && refusal.reason;
  return (
    <SwitchRow
      title={title}
      bound={adapted(binding, { set })}
      below={
        reason && (
          <p className={styles.error} role="alert">
            {reason}
          </p>
        )
      }
    />
  );
});
