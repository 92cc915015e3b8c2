import { observer } from 'mobx-react-lite';
import { AccessRow } from '../../../controls/old/AccessRow';
import type { HolderProps } from '../../../controls/old/showRecord';
import { bind, type Bound } from '../../../core/bound';
import { readJsonPath } from '../../../core/json/read';
import { cloudModes } from '../../../core/model/old/choices';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
import { translate } from '../../../core/texts/translate';
import { showActions } from '../../../ui/dialogs/showActions';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { SwitchRow } from '../../../ui/rows/SwitchRow';
import { useServices } from '../../../ui/services';
import { FavoriteRow } from '../parts/FavoriteRow';
import AlertsPage from './AlertsPage';
import { bindAlarmButton, bindCloudMode, bindExt, bindMicrophone, bindRadio } from './changes';
import { hasSerialNumber, hasWifi, systemOf } from './system';

const BackupsPage = lazy(() => import('./BackupsPage'));
const RecordJournalPage = lazy(() => import('../../../features/journals/old/RecordJournalPage'));

const modesWithoutWifi = [0, 1];
const allModes = [0, 1, 2, 3, 4];

export const GlobalSection = observer(function GlobalSection({ holder }: HolderProps) {
  const navigator = useNavigator();
  const mode = bindCloudMode(holder);
  const modeName = cloudModes[mode.value ?? -1];
  const pickCloudMode = async () => {
    const offeredModes = hasWifi(systemOf(holder)) ? allModes : modesWithoutWifi;
    const chosenId = await showActions(navigator, {
      title: translate('Cloud mode'),
      text: translate('Select Cload mode for the system'),
      actions: offeredModes.map((each) => ({ id: `cloudMode.${each}`, label: translate(cloudModes[each]!) })),
      cancelLabel: translate('Cancel'),
    });
    const chosenMode = offeredModes.find((each) => chosenId === `cloudMode.${each}`);
    if (chosenMode !== undefined) mode.set(chosenMode);
  };
  return (
    <Section title={translate('Global')} look="card">
      <Row
        title={translate('Priority')}
        value={modeName && translate(modeName)}
        needsConnection
        onPress={() => void pickCloudMode()}
        id="controller.priority"
      />
      <FavoriteRow holder={holder} />
      <AccessRow holder={holder} />
    </Section>
  );
});

export const PortsSection = observer(function PortsSection({ holder, gsm }: HolderProps & { gsm?: ObjectHolder }) {
  const isLora = isKind(systemOf(holder), 'system14726');
  const noMicrophone: Bound<boolean> = { value: false, isBusy: false, isEnabled: false, set: () => {} };
  return (
    <Section title={translate('Settings')} look="card" footer={!isLora && translate('controller.currentInput')}>
      <SwitchRow
        title={translate(isLora ? 'LoRa сеть' : 'Radio')}
        bound={bindRadio(holder)}
        needsConnection
        id="controller.radio"
      />
      <SwitchRow title={translate('EXT')} bound={bindExt(holder)} needsConnection id="controller.ext" />
      {!isLora && (
        <>
          <SwitchRow
            title={translate('Mic')}
            bound={gsm ? bindMicrophone(gsm) : noMicrophone}
            needsConnection
            id="controller.microphone"
          />
          <SwitchRow
            title={translate('Alarm button')}
            bound={bindAlarmButton(holder)}
            needsConnection
            id="controller.alarmButton"
          />
        </>
      )}
    </Section>
  );
});

/** What the cloud stores for a controller: the settings of alerts, and backups. */
export const StoredSections = observer(function StoredSections({ holder }: HolderProps) {
  const navigator = useNavigator();
  return (
    <>
      <Section title={translate('Уведомления')} look="card">
        <Row
          title={translate('На E-mail и Push')}
          onPress={() => void navigator.push(AlertsPage, { holder })}
          id="controller.alerts"
        />
      </Section>
      {hasSerialNumber(systemOf(holder)) && (
        <Section look="card">
          <Row
            title={translate('Backups')}
            onPress={() => void navigator.push(BackupsPage, { holder })}
            id="controller.backups"
          />
        </Section>
      )}
    </>
  );
});

export const HistorySection = observer(function HistorySection({ holder }: HolderProps) {
  const navigator = useNavigator();
  return (
    <Section look="card">
      <Row
        title={translate('History of events')}
        onPress={() => void navigator.push(RecordJournalPage, { holder, hasFilters: true })}
        id="controller.history"
      />
    </Section>
  );
});

/** The switch that hides a controller in the user's lists. */
export const HiddenSection = observer(function HiddenSection({ holder }: HolderProps) {
  const { app } = useServices();
  const { systemId, id } = holder.record;
  const hidden = bind(
    () => readJsonPath(['is_hidden'], holder.record.json, 'flag') ?? false,
    (isOn) => void holder.changeBy({ is_hidden: isOn }, () => app.oldCabinet.setSystemsHidden([systemId ?? id], isOn)),
  );
  return (
    <Section title={translate('Maintenance')} look="card">
      <SwitchRow title={translate('Hide this system')} bound={hidden} id="controller.hidden" />
    </Section>
  );
});
