import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { isKind } from '../../../core/model/old/kinds';
import { translate } from '../../../core/texts/translate';
import { Section } from '../../../ui/rows/Section';
import { ClockSections } from '../controller/ClockSections';
import { ConnectionPanel } from '../controller/ConnectionPanel';
import { FactSections } from '../controller/FactSections';
import { GlobalSection, HiddenSection, HistorySection, PortsSection, StoredSections } from '../controller/MainSections';
import { OrdersSection } from '../controller/OrdersSection';
import { hasNeverConnected, systemOf, useLink } from '../controller/system';
import { HistoryCard } from '../history/HistoryCard';
import { JournalSection } from '../parts/JournalSection';
import { KnownBoilerRows } from '../parts/KnownBoilerRows';

/** A controller: its connection to the cloud, and its settings. */
export default observer(function System({ holder }: HolderProps) {
  const system = systemOf(holder);
  return (
    <>
      <ConnectionPanel holder={holder} />
      {!hasNeverConnected(system) && <Settings holder={holder} />}
    </>
  );
});

const Settings = observer(function Settings({ holder }: HolderProps) {
  const system = systemOf(holder);
  const gsm = useLink(holder, 'gsm');
  const wifi = useLink(holder, 'wifi');
  return (
    <>
      <GlobalSection holder={holder} />
      <PortsSection holder={holder} gsm={gsm.holder} />
      <StoredSections holder={holder} />
      <FactSections holder={holder}>
        <ClockSections holder={holder} />
      </FactSections>
      {isKind(system, 'system14726') && !isKind(system, 'system14727') && (
        <Section title={translate('Котёл')} look="card">
          <KnownBoilerRows holder={holder} />
        </Section>
      )}
      <OrdersSection holder={holder} />
      {gsm.holder && <HistoryCard holder={gsm.holder} system={holder} heading="GSM" />}
      {wifi.holder && <HistoryCard holder={wifi.holder} system={holder} heading="Wi-Fi" />}
      <JournalSection holder={holder} />
      <HistorySection holder={holder} />
      <HiddenSection holder={holder} />
    </>
  );
});
