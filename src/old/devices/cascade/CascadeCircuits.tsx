import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { degrees } from '../../../controls/old/degrees';
import type { HolderProps } from '../../../controls/old/showRecord';
import { StateName } from '../../../controls/old/StateName';
import { bind } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { circuitIcon } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { useHub } from '../../../ui/appContext';
import { Button } from '../../../ui/basics/Button';
import { Spinner } from '../../../ui/basics/Spinner';
import { ReorderList } from '../../../ui/lists/ReorderList';
import { CommandOutline } from '../../../ui/motion/CommandOutline';
import { useNavigator } from '../../../ui/navigation/page';
import { RowFrame } from '../../../ui/rows/RowFrame';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { useParts } from '../parts/useParts';
import { AddBoilersPage } from './AddBoilersPage';
import {
  arrangeCascade,
  cascadeCircuits,
  circuitsOf,
  findAddableBoilers,
  isInRotation,
  switchRotation,
  withBoilers,
} from './cascade';
import styles from './CascadeCircuits.module.css';

/** The boilers of a cascade in the order in which they are switched on. */
export const CascadeCircuits = observer(function CascadeCircuits({ holder }: HolderProps) {
  const navigator = useNavigator();
  const { objects } = useHub();
  useParts(holder, circuitsOf);
  const [{ isBusy, hasFailed }, setState] = useState({ isBusy: false, hasFailed: false });
  const { record } = holder;
  const circuits = cascadeCircuits(objects, record);
  const addableBoilers = findAddableBoilers(record);

  const run = async (change: () => Promise<boolean>) => {
    setState({ isBusy: true, hasFailed: false });
    setState({ isBusy: false, hasFailed: !(await change()) });
  };
  const arrange = (ids: readonly number[]) => run(() => arrangeCascade(objects, holder, ids));
  const add = async () => {
    const added = await navigator.push(AddBoilersPage, { boilers: addableBoilers });
    if (added) void arrange(withBoilers(holder.record, added));
  };
  const remove = (id: number) => void arrange(circuits.map((circuit) => circuit.id).filter((other) => other !== id));

  const items = circuits.map((circuit) => {
    const { id, name: label } = circuit;
    const rotation = bind(
      () => isInRotation(circuit.record),
      (isOn) => void run(() => switchRotation(objects, holder, circuit, isOn)),
    );
    return {
      id,
      label,
      content: <Circuit circuit={circuit.record} />,
      below: (
        <div className={styles.request}>
          <p>
            <small>{translate('Входящий запрос t °C:')}</small>
            {degrees(readJsonPath(['state', 'in_heat_request_value'], circuit.record.json, 'number')) ?? '--'}
          </p>
          <SwitchRow
            title={<small>{translate('Ротация')}</small>}
            bound={rotation}
            needsConnection
            id={`cascade.${id}.rotation`}
          />
        </div>
      ),
    };
  });
  const bar = (
    <div className={styles.bar}>
      <Button kind="text" icon="plus" label={translate('Add circuit')} onPress={() => void add()} id="cascade.add" />
    </div>
  );
  return (
    <Section title={translate('Circuits')} look="card">
      {bar}
      {items.length > 0 && (
        <CommandOutline isBusy={isBusy} hasFailed={hasFailed}>
          <div className={styles.list} inert={isBusy}>
            <ReorderList items={items} onOrder={(ids) => void arrange(ids)} onRemove={remove} />
          </div>
          {isBusy && (
            <div className={styles.veil}>
              <Spinner />
            </div>
          )}
        </CommandOutline>
      )}
      {items.length > 0 && bar}
    </Section>
  );
});

const Circuit = observer(function Circuit({ circuit }: { circuit: ObjectRecord }) {
  return (
    <RowFrame
      leading={circuitIcon(circuit)}
      title={circuit.name}
      value={<StateName record={circuit} />}
      id={`cascade.${circuit.id}`}
    />
  );
});
