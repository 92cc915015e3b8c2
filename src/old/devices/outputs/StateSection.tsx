import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bindOutput } from '../../../core/objects/old/outputs';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';

/** The switch of an output. */
export const StateSection = observer(function StateSection({ holder }: HolderProps) {
  const { notices } = useApp();
  const title = translate('State');
  return (
    <Section title={title} look="card">
      <SwitchRow title={title} bound={bindOutput(holder, notices)} needsConnection id="output.state" />
    </Section>
  );
});
