import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { controllerGenerationOf, hasAutomaticModes } from '../../../core/model/old/controller';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { bindEnabled, bindManualCircuits } from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { CascadeTile } from '../cascade/CascadeTile';
import { HistoryCard } from '../history/HistoryCard';
import { FavoriteRow } from '../parts/FavoriteRow';
import { ResetSection } from './circuit/basics';
import { CircuitList } from './CircuitList';
import { ManualRow } from './ManualRow';
import { ProgrammeModes } from './modes/ProgrammeModes';
import { ProgrammeStatus } from './ProgrammeStatus';

/** The programme that holds all heating circuits of a controller and switches them together. */
export const GlobalControl = observer(function GlobalControl({ holder }: HolderProps) {
  const { record } = holder;
  const switchesCircuits = hasAutomaticModes(record);
  return (
    <>
      <ProgrammeStatus holder={holder} />
      <ResetSection holder={holder} isAlwaysThere needsConnection />
      <ProgrammeModes holder={holder} />
      <Section title={translate('Global settings')} look="card">
        <FavoriteRow holder={holder} />
        <SwitchRow
          title={translate('Enabled')}
          description={switchesCircuits && circuitsText(record, 'amount_enabled_circuits')}
          bound={bindEnabled(holder)}
          needsConnection
          id="programme.enabled"
        />
        {switchesCircuits ? (
          <SwitchRow
            title={translate('Ручной режим контуров')}
            description={circuitsText(record, 'amount_hand_mode_circuits')}
            bound={bindManualCircuits(holder)}
            needsConnection
            id="programme.manualCircuits"
          />
        ) : (
          <ManualRow holder={holder} needsConnection />
        )}
        <AccessRow holder={holder} />
      </Section>
      {switchesCircuits && <CascadeTile holder={holder} />}
      <CircuitList holder={holder} />
      <HistoryCard holder={holder} />
    </>
  );
});

/** How many circuits are in a state, such as manual mode. The latest controllers don't report it. */
function circuitsText(programme: ObjectRecord, countKey: string): string | undefined {
  const readCount = (key: string) =>
    readJsonPath(['config', 'wrapper_global_control_state', key], programme.json, 'integer');
  const [count, total] = [readCount(countKey), readCount('amount_circuits')];
  if (count === undefined || total === undefined || controllerGenerationOf(programme) === 'Nova') return undefined;
  return translate('{} из {} конт.', count, total);
}
