import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { takesService } from '../../../../core/catalog/binding/service';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import { translate } from '../../../../core/texts/translate';
import { Turns } from '../../../../core/turns';
import { Button } from '../../../../ui/basics/Button';
import { useHolder } from '../../../../ui/navigation/page';
import { useServices } from '../../../../ui/services';
import { addCircuit } from './addCircuit';

/** Adds a circuit to a heating system, for those who may do everything with it. */
export const AddCircuitButton = observer(function AddCircuitButton({ object }: { object: CloudObject }) {
  const services = useServices();
  const [isBusy, setBusy] = useState(false);
  const { turns } = useHolder(() => {
    const turns = new Turns(() => services.app.access.epoch);
    return { turns, close: () => turns.stop() };
  });
  const add = async () => {
    setBusy(true);
    await addCircuit(services, object, turns.next());
    setBusy(false);
  };
  return (
    <Button
      kind="plain"
      label={translate('Add circuit')}
      isBusy={isBusy}
      isDisabled={!takesService(object) || object.systemId === undefined}
      onPress={() => void add()}
      id="service.circuit.add"
    />
  );
});
