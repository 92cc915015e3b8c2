import { observer } from 'mobx-react-lite';
import { objectIcon } from '../../core/catalog/binding/facts';
import { relatedObject } from '../../core/catalog/binding/values';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import { typeName } from '../../core/catalog/typeFacts';
import type { CloudObject } from '../../core/objects/cloudObject';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { pickOption } from '../../ui/choices/pickOption';
import { showAlert } from '../../ui/dialogs/showAlert';
import { ReorderList } from '../../ui/lists/ReorderList';
import { CommandOutline } from '../../ui/motion/CommandOutline';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { useNavigator } from '../../ui/navigation/page';
import { Row } from '../../ui/rows/Row';
import { SwitchRow } from '../../ui/rows/SwitchRow';
import styles from '../settings.module.css';
import { RemoveButton, UnknownObject } from './ChosenObject';
import { CircuitList } from './circuits';
import type { KindProps } from './kind';

/** A heating programme's circuits that take part in a function, in the user's order, each with a switch. */
export default observer(function CircuitsSetting(props: KindProps<'circuits'>) {
  const { object, control, title, isDisabled, whyNot } = props;
  const { notices } = useApp();
  const navigator = useNavigator();
  const circuitList = new CircuitList(object, control, notices);
  const { ids, candidates } = circuitList;
  const isEnabled = object.isControllable && !isDisabled;

  const add = async () => {
    const id = await pickCircuit(navigator, candidates);
    if (id !== undefined) circuitList.add(id);
  };
  const remove = async (id: number, name: string) => {
    if (await confirmRemoval(navigator, name)) circuitList.remove(id);
  };

  const items = ids.map((id) => {
    const circuit = relatedObject(object, id);
    const isBusy = circuitList.isBusy(id) || circuitList.isFlagBusy(id);
    const flagBound = {
      value: circuitList.hasFlag(id),
      isBusy,
      isEnabled,
      whyNot,
      set: (isOn: boolean) => circuitList.setFlag(id, isOn),
    };
    const removeButton = (
      <RemoveButton
        id={id}
        object={circuit}
        isEnabled={isEnabled && !isBusy}
        onRemove={() => void remove(id, circuit?.name ?? `ID ${id}`)}
        hasBin
        testId="circuit-toggles.remove"
      />
    );
    return {
      id,
      label: circuit?.name ?? `#${id}`,
      gripId: `circuit-toggles.drag.${id}`,
      content: circuit ? (
        <Row
          leading={objectIcon(circuit)}
          title={circuit.name}
          description={catalogIfLoaded()?.view(circuit.type, typeName)}
        />
      ) : (
        <UnknownObject id={id} owner={object} removeButton={removeButton} />
      ),
      below: circuit && (
        <div className={styles.flag}>
          <SwitchRow
            title={<span className={styles.hint}>{control.toggleCaption}</span>}
            bound={flagBound}
            isLockedWhileBusy
            id={`circuit-toggles.rotation.${id}`}
          />
          {removeButton}
        </div>
      ),
    };
  });
  const canArrange = isEnabled && !circuitList.isArranging && control.orderPath !== undefined && ids.length > 1;
  return (
    <div className={styles.rows}>
      <Row title={title} description={!ids.length && translate('Circuits are not added')} />
      {ids.length > 0 && (
        <CommandOutline isBusy={circuitList.isArranging} hasFailed={circuitList.hasArrangingFailed}>
          {canArrange ? (
            <ReorderList items={items} onOrder={(order) => circuitList.arrange(order)} />
          ) : (
            <div className={styles.rows}>
              {items.map(({ id, content, below }) => (
                <div key={id}>
                  {content}
                  {below}
                </div>
              ))}
            </div>
          )}
        </CommandOutline>
      )}
      <Row
        title=""
        value={translate('Add circuit')}
        isDisabled={!isEnabled || !candidates.length}
        whyNot={whyNot}
        onPress={() => void add()}
        id="circuit-toggles.add"
      />
    </div>
  );
});

function pickCircuit(navigator: AppNavigator, candidates: readonly CloudObject[]): Promise<number | undefined> {
  const options = candidates.map(({ id, name, type }) => ({
    value: id,
    label: name,
    description: catalogIfLoaded()?.view(type, typeName),
    icon: catalogIfLoaded()?.iconOf(type),
  }));
  return pickOption(navigator, { title: translate('Add circuit'), options, id: 'circuit' });
}

async function confirmRemoval(navigator: AppNavigator, name: string): Promise<boolean> {
  const actions = [
    { id: 'cancel', label: translate('Cancel') },
    { id: 'delete', label: translate('Delete'), isDestructive: true },
  ];
  const answer = await showAlert(navigator, { title: translate('Remove circuit?'), text: name, actions });
  return answer === 'delete';
}
