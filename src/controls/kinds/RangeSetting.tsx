import { observer } from 'mobx-react-lite';
import type { RangeHandle } from '../../core/catalog/controls';
import { RangeField } from '../../ui/fields/RangeField';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import { Block } from './Block';
import { bindSetting, type KindProps } from './kind';

/** A lower limit, an upper one or both, each sent on its own. */
export default observer(function RangeSetting(props: KindProps<'range'>) {
  const { object, control, title } = props;
  const { id, command, min, max, step, precision, unit, lower, upper, scalePaths } = control;
  const bind = (handle: RangeHandle | undefined) =>
    handle &&
    bindSetting(props, {
      kind: 'number',
      id,
      command,
      path: handle.path,
      payloadKey: handle.path,
      min,
      max,
      step,
      precision,
      unit,
    });
  const low = bind(lower);
  const high = bind(upper);
  const endAt = (path: string) => {
    const value = object.valueAt(path);
    return typeof value === 'number' ? value : undefined;
  };
  return (
    // Each limit has an outline of its own, since one can be refused and the other one saved.
    <CommandOutline isBusy={Boolean(low?.isBusy)} hasFailed={low?.hasFailed}>
      <Block title={title} isBusy={high?.isBusy} hasFailed={high?.hasFailed} isDimmed={!(low ?? high)?.isEnabled}>
        <RangeField
          low={low}
          high={high}
          range={{ min, max, step, decimals: precision, unit }}
          scale={scalePaths && [endAt(scalePaths[0]), endAt(scalePaths[1])]}
          lowLabel={lower?.caption || undefined}
          highLabel={upper?.caption || undefined}
        />
      </Block>
    </CommandOutline>
  );
});
