import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { Button } from '../../ui/basics/Button';
import { PointField } from '../../ui/fields/PointField';
import { useDoubleTapGuard } from '../../ui/navigation/page';
import { Section } from '../../ui/rows/Section';
import styles from './curve.module.css';
import type { CurveDraft } from './curveDraft';

interface PointTableProps {
  draft: CurveDraft;
  isEnabled: boolean;
}

/** The points of the own curve as numbers, from the warmest to the coldest. */
export const PointTable = observer(function PointTable({ draft, isEnabled }: PointTableProps) {
  const { points = [], limits, selectedIndex, isAdding, canAdd, canRemove } = draft;
  // The next point moves into the row of a removed one.
  useDoubleTapGuard(points.length);
  const hint = draft.isOld ? 'points.hold' : 'Drag a point. Tap a point to select it';
  const field = { isBusy: false, isEnabled };
  const rows = points.map((point, at) => ({ point, at, number: points.length - at })).reverse();
  return (
    <>
      <div className={styles.actions} data-old={draft.isOld || undefined}>
        <Button
          kind="text"
          label={translate('Add point')}
          isSelected={isAdding}
          isDisabled={!isEnabled || !canAdd}
          onPress={() => draft.startAdding()}
          id="pza.add"
        />
        <Button
          kind="text"
          label={translate('Remove point')}
          isDestructive
          isDisabled={!isEnabled || selectedIndex === undefined || !canRemove}
          onPress={() => draft.remove(selectedIndex!)}
          id="pza.remove"
        />
      </div>
      <Section look="card">
        <div className={`${styles.table} ${styles.columns}`}>
          {[translate('Street'), translate('Set point')].map((name) => (
            <span key={name}>{`${name}, ${limits.unit}`}</span>
          ))}
        </div>
        {rows.map(({ point, at, number }) => (
          <div key={number} className={styles.table}>
            <PointField
              label={`${translate('Street')} ${number}`}
              bound={{ ...field, value: point.outside, set: (outside) => draft.move(at, { outside }) }}
              decimals={limits.precision}
            />
            <PointField
              label={`${translate('Set point')} ${number}`}
              bound={{ ...field, value: point.setpoint, set: (setpoint) => draft.move(at, { setpoint }) }}
              decimals={limits.precision}
            />
            <Button
              kind="round"
              icon="qelvo-icon-trash-can"
              label={`${translate('Remove point')} ${number}`}
              isDisabled={!isEnabled || !canRemove}
              onPress={() => draft.remove(at)}
              id={`pza.remove.${number}`}
            />
          </div>
        ))}
      </Section>
      <p className={styles.hint}>{translate(isAdding ? 'Tap the chart to add a point' : hint)}</p>
    </>
  );
});
