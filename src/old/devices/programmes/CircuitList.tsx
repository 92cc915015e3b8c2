import { observer } from 'mobx-react-lite';
import { type HolderProps, showRecord } from '../../../controls/old/showRecord';
import { showFailure } from '../../../controls/showFailure';
import { readJsonPath } from '../../../core/json/read';
import { hasModeRules, withoutCircuit } from '../../../core/model/old/circuits';
import { controllerGenerationOf } from '../../../core/model/old/controller';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { linkedRecords } from '../../../core/model/old/records/parse';
import { holderOf, type ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { SwipeRow } from '../../../ui/lists/SwipeRow';
import { useHolder, useNavigator } from '../../../ui/navigation/page';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { useTaskRunner } from '../../../ui/useTaskRunner';
import { CascadeLegend, CircuitCard } from '../parts/CircuitCard';
import { useParts } from '../parts/useParts';
import { askToAddCircuit } from './askToAddCircuit';
import styles from './CircuitList.module.css';

const maxCircuits = 20;

/** The circuits of a controller, which can be added and removed here. */
export const CircuitList = observer(function CircuitList({ holder }: HolderProps) {
  const services = useServices();
  const { objects, removal } = services.hub;
  // While the cloud hasn't answered, a second tap would add another circuit.
  const { isBusy, run } = useTaskRunner((failure) => showFailure(services.app.notices, failure));
  useParts(holder, circuitsOf);
  const { record } = holder;
  const circuits = circuitsOf(record);
  // A circuit can also be removed on its own page.
  useHolder(() => ({
    close: removal.onDeleted((id) => {
      const isHere = circuitsOf(holder.record).some((circuit) => circuit.id === id);
      if (isHere) holder.setValue(childrenPath, childrenWithout(holder, id), childrenOverride);
    }),
  }));
  const remove = (circuit: ObjectRecord) =>
    void holder.changeBy(
      { [childrenPath]: childrenWithout(holder, circuit.id) },
      () => removal.deleteObject(circuit),
      childrenOverride,
    );
  const canAdd = controllerGenerationOf(record) !== 'Nova';
  const addBar = canAdd && (
    <div className={styles.bar}>
      {circuits.length > 0 && hasModeRules(record) && <CascadeLegend />}
      <Button
        kind="pill"
        icon="plus"
        label={translate('Add circuit')}
        isBusy={isBusy}
        isDisabled={circuits.length >= maxCircuits}
        onPress={() => void run(() => askToAddCircuit(services, record.id))}
        id="circuit.add"
      />
    </div>
  );
  return (
    <Section title={translate('Circuits')} look="card">
      {!circuits.length && (
        <p className={styles.hint}>{translate(canAdd ? 'circuits.noneYet' : 'Circuits are not added')}</p>
      )}
      {addBar}
      {circuits.map((circuit) => (
        <SwipeRow
          key={circuit.id}
          actions={[
            {
              label: translate('Remove'),
              icon: 'qelvo-icon-trash-can',
              isDestructive: true,
              onPress: () => remove(circuit),
              id: `circuit.${circuit.id}.remove`,
            },
          ]}
        >
          <Circuit circuit={holderOf(objects, circuit)} programme={record} />
        </SwipeRow>
      ))}
      {circuits.length > 0 && addBar}
    </Section>
  );
});

const childrenPath = 'lk.childs_list';
/** Hides only the removed circuit: others can be added meanwhile, or come back if the cloud refuses to remove them. */
const childrenOverride = { isMerged: true };

const circuitsOf = (programme: ObjectRecord) =>
  (linkedRecords(programme, ...childrenPath.split('.')) ?? []).filter(({ id }) => id >= 0);

const childrenWithout = ({ record }: ObjectHolder, id: number) =>
  withoutCircuit(readJsonPath(childrenPath.split('.'), record.json, 'list') ?? [], id);

const Circuit = observer(function Circuit({ circuit, programme }: { circuit: ObjectHolder; programme: ObjectRecord }) {
  const navigator = useNavigator();
  const { record } = circuit;
  return <CircuitCard circuit={record} programme={programme} onPress={() => void showRecord(navigator, record)} />;
});
