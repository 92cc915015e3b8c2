import { observer } from 'mobx-react-lite';
import { bind } from '../../core/bound';
import { readJsonPath } from '../../core/json/read';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { changeAlerts } from '../../core/objects/old/systemAlerts';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { SwitchRow } from '../../ui/rows/SwitchRow';

interface ConnectionAlertsProps {
  systems: readonly ObjectHolder[];
  medium: 'mail' | 'push';
}

const alertKeys = { mail: 'alert_type', push: 'push_alert_type' } as const;
/** The bits of the alert type. */
const lossAlert = 1;
const returnAlert = 2;

/** The switches of alerts when a controller connects or disconnects, each on if it is on for all controllers. */
export const ConnectionAlerts = observer(function ConnectionAlerts({ systems, medium }: ConnectionAlertsProps) {
  const { oldCabinet } = useApp();
  const key = alertKeys[medium];
  const alertTypeOf = ({ record }: ObjectHolder) => readJsonPath([key], record.json, 'integer') ?? 0;
  const alertSwitch = (alertBit: number) =>
    bind(
      () => systems.every((system) => (alertTypeOf(system) & alertBit) !== 0),
      (isOn) =>
        void changeAlerts(oldCabinet, systems, key, (system) =>
          isOn ? alertTypeOf(system) | alertBit : alertTypeOf(system) & ~alertBit,
        ),
    );
  return (
    <>
      <SwitchRow
        title={translate('On system connect')}
        bound={alertSwitch(returnAlert)}
        id={`alerts.${medium}.return`}
      />
      <SwitchRow
        title={translate('On system disconnect')}
        bound={alertSwitch(lossAlert)}
        id={`alerts.${medium}.loss`}
      />
    </>
  );
});
