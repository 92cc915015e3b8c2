import { observer } from 'mobx-react-lite';
import { ConnectionAlerts } from '../../../controls/old/ConnectionAlerts';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bind } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { changeAlerts } from '../../../core/objects/old/systemAlerts';
import { translate } from '../../../core/texts/translate';
import { useApp } from '../../../ui/appContext';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { SettingsPage } from '../parts/SettingsPage';

const media = [
  ['mail', 'alert_to_mail', 'Уведомления на e-mail'],
  ['push', 'alert_to_push', 'Push уведомления'],
] as const;

/** The alerts that the cloud sends when a controller connects or disconnects. */
export default observer(function AlertsPage({ holder }: HolderProps) {
  const { oldCabinet } = useApp();
  return (
    <SettingsPage title={translate('Уведомления')}>
      {media.map(([medium, key, title]) => (
        <Section key={medium} title={translate(title)} look="card">
          <SwitchRow
            title={translate('Уведомления')}
            bound={bind(
              () => readJsonPath([key], holder.record.json, 'flag') ?? false,
              (isOn) => void changeAlerts(oldCabinet, [holder], key, () => isOn),
            )}
            id={`alerts.${medium}`}
          />
          <ConnectionAlerts systems={[holder]} medium={medium} />
        </Section>
      ))}
    </SettingsPage>
  );
});
