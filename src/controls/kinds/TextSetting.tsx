import { observer } from 'mobx-react-lite';
import { isTextAllowed } from '../../core/catalog/binding/controlBinding';
import { CommittedField } from '../../ui/fields/CommittedField';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { BalanceButton } from '../BalanceButton';
import styles from '../settings.module.css';
import { bindSetting, type KindProps } from './kind';
import { textFilter } from './textFilter';

export default observer(function TextSetting(props: KindProps<'text' | 'password'>) {
  const { object, control, title } = props;
  const bound = bindSetting(props, control);
  return (
    <CommandOutline isBusy={bound.isBusy} hasFailed={bound.hasFailed}>
      <CommittedField
        look="row"
        kind={control.kind}
        label={title}
        text={bound.value ?? ''}
        onCommit={(text) => bound.set(text)}
        accepts={(text) => isTextAllowed(control, text, object.type)}
        filter={textFilter(control, object.type)}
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
