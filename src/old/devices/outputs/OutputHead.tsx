import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindOutput } from '../../../core/objects/old/outputs';
import { useApp } from '../../../ui/appContext';
import { ObjectHead } from '../parts/ObjectHead';
import { StateHead } from '../parts/StateHead';

/** The head of an output's page; a tap on the state switches it. */
export const OutputHead = observer(function OutputHead({ holder }: HolderProps) {
  const { notices } = useApp();
  const { value: isOn, set } = bindOutput(holder, notices);
  return (
    <>
      <StateHead holder={holder} onPress={() => set(!isOn)} id="output.head" />
      <ObjectHead holder={holder} hidesState />
    </>
  );
});
