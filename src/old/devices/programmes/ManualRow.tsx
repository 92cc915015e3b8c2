import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { boilerBus } from '../../../core/model/old/boilerBus';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { controlDeviceOf } from '../../../core/model/old/records/parse';
import { bindManualMode } from '../../../core/objects/old/programme';
import { translate } from '../../../core/texts/translate';
import type { Help } from '../../../ui/basics/explain';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { SettingsPage } from '../parts/SettingsPage';

interface ManualRowProps extends HolderProps {
  help?: Help;
  needsConnection?: boolean;
}

/** The link to a programme's manual mode, in which the user controls its devices. */
export const ManualRow = observer(function ManualRow({ holder, ...row }: ManualRowProps) {
  const navigator = useNavigator();
  return (
    <Row
      {...row}
      title={translate('Manual mode')}
      onPress={() => void navigator.push(ManualModePage, { holder })}
      id="programme.manualMode"
    />
  );
});

const ManualModePage = observer(function ManualModePage({ holder }: HolderProps) {
  const title = translate('Manual mode');
  return (
    <SettingsPage title={title}>
      <Section title={translate('Mode')} look="card">
        <SwitchRow title={title} bound={bindManualMode(holder)} id="programme.manual" />
      </Section>
    </SettingsPage>
  );
});

/** Explains what a programme's heater and pump do in manual mode. */
export function manualHelp(programme: ObjectRecord): Help {
  const heater = controlDeviceOf(programme);
  const bus = heater && boilerBus(heater);
  return { title: translate('О ручном режиме'), text: translate('manual.about', bus ? ` ${bus}` : '') };
}
