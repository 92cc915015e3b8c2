import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindOutput } from '../../../core/objects/old/outputs';
import { useApp } from '../../../ui/appContext';
import { useLock } from '../../../ui/rows/ConnectionScope';
import { ObjectHead } from '../parts/ObjectHead';

/** The head of an output's page; a tap switches it. */
export const OutputHead = observer(function OutputHead({ holder }: HolderProps) {
  const { notices } = useApp();
  const lock = useLock({ needsConnection: true });
  const { value: isOn, set } = bindOutput(holder, notices);
  return <ObjectHead holder={holder} onPress={() => (lock ? lock.explain?.() : set(!isOn))} />;
});
