import { observer } from 'mobx-react-lite';
import { bind } from '../../core/bound';
import { readJsonPath } from '../../core/json/read';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { changeAlerts } from '../../core/objects/systemAlerts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Section } from '../../ui/rows/Section';
import { SwitchRow } from '../../ui/rows/SwitchRow';

interface ConnectionAlertsProps {
  systems: readonly ObjectHolder[];
  medium: 'mail' | 'push';
}

const keys = { mail: 'alert_type', push: 'push_alert_type' } as const;
/** The bits of the alert type. */
const onLoss = 1;
const onReturn = 2;

/** Alerts when a controller connects or disconnects. A switch is on if it is on for all controllers. */
export const ConnectionAlerts = observer(function ConnectionAlerts({ systems, medium }: ConnectionAlertsProps) {
  const { oldCabinet } = useApp();
  const key = keys[medium];
  const typeOf = ({ record }: ObjectHolder) => readJsonPath([key], record.json, 'integer') ?? 0;
  const alert = (part: number) =>
    bind(
      () => systems.every((system) => (typeOf(system) & part) !== 0),
      (isOn) =>
        void changeAlerts(oldCabinet, systems, key, (system) =>
          isOn ? typeOf(system) | part : typeOf(system) & ~part,
        ),
    );
  return (
    <Section title={translate('System connection')} look="card">
      <SwitchRow title={translate('On system connect')} bound={alert(onReturn)} id={`alerts.${medium}.return`} />
      <SwitchRow title={translate('On system disconnect')} bound={alert(onLoss)} id={`alerts.${medium}.loss`} />
    </Section>
  );
});
