import { observer } from 'mobx-react-lite';
import { showFailure } from '../../../../controls/showFailure';
import { canRunService } from '../../../../core/catalog/binding/service';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { translate } from '../../../../core/texts/translate';
import { Turns } from '../../../../core/turns';
import { Button } from '../../../../ui/basics/Button';
import { useHolder } from '../../../../ui/navigation/page';
import { useServices } from '../../../../ui/services';
import { useTaskRunner } from '../../../../ui/useTaskRunner';
import { addCircuit } from './addCircuit';
import styles from './Circuits.module.css';

/** Adds a circuit to a heating programme. Requires full access. */
export const AddCircuitButton = observer(function AddCircuitButton({ object }: { object: CloudObject }) {
  const services = useServices();
  const { isBusy, run } = useTaskRunner((failure) => showFailure(services.app.notices, failure));
  const { turns } = useHolder(() => {
    const turns = new Turns(() => services.app.access.epoch);
    return { turns, close: () => turns.stop() };
  });
  return (
    <Button
      kind="plain"
      label={translate('Add circuit')}
      isBusy={isBusy}
      isDisabled={!canRunService(object) || object.systemId === undefined}
      onPress={() => void run(() => addCircuit(services, object, turns.next()))}
      className={styles.addButton}
      id="service.circuit.add"
    />
  );
});
