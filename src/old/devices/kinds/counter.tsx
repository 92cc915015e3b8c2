import { observer } from 'mobx-react-lite';
import type { HolderProps } from '../../../controls/old/showRecord';
import { readJsonPath } from '../../../core/json/read';
import { translate } from '../../../core/texts/translate';
import { lazy } from '../../../ui/navigation/lazy';
import { useHolder } from '../../../ui/navigation/page';
import { NumberRow } from '../../../ui/rows/NumberRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { HistoryCard } from '../history/HistoryCard';
import { CostsSection } from '../meter/CostsSection';
import { MeterCosts } from '../meter/meterCosts';
import { bindMeter } from '../meter/meterSetting';
import { PhaseTable } from '../meter/PhaseTable';
import { DeviceFacts } from '../parts/DeviceFacts';
import { General } from '../parts/General';
import { JournalSection } from '../parts/JournalSection';
import { ObjectHead } from '../parts/ObjectHead';

const ThresholdsPage = lazy(() => import('../meter/ThresholdsPage'));
const TariffZonesPage = lazy(() => import('../meter/TariffZonesPage'));

/** An electricity meter. */
export default observer(function Counter({ holder }: HolderProps) {
  const { app, navigator } = useServices();
  const correction = bindMeter(holder, 'config.correction', 'number');
  const zones = readJsonPath(['lk_settings', 'amount_tariffs'], holder.record.json, 'integer');
  const costs = useHolder(() => new MeterCosts(holder, app.oldCabinet));
  const editTariffs = async () => {
    await navigator.push(TariffZonesPage, { holder });
    void costs.expenses.load();
  };
  return (
    <>
      <ObjectHead holder={holder} />
      <PhaseTable holder={holder} />
      <General holder={holder}>
        <Row
          title={translate('Notification settings')}
          onPress={() => void navigator.push(ThresholdsPage, { holder })}
          id="meter.notices"
        />
      </General>
      <Section title={translate('Настройки коэффициентов')} look="card">
        <NumberRow
          title={translate('Коэф. преобр. трансформаторов напряж.')}
          bound={bindMeter(holder, 'config.urat', 'number', { missing: 1 })}
          range={{ min: 0.1, max: 999.9, step: 0.1, decimals: 1 }}
          id="meter.urat"
        />
        <NumberRow
          title={translate('Коэф. преобр. трансформаторов тока')}
          bound={bindMeter(holder, 'config.irat', 'number', { missing: 1 })}
          range={{ min: 0, max: 9999, step: 1, decimals: 0 }}
          id="meter.irat"
        />
      </Section>
      {correction.value !== undefined && (
        <Section title={translate('Cnt. correction')} look="card">
          <NumberRow
            title={translate('Cnt. corr.')}
            bound={correction}
            range={{ min: -99_999.99, max: 99_999.99, step: 1, decimals: 2, unit: translate(' кВт·ч').trim() }}
            id="meter.correction"
          />
        </Section>
      )}
      <Section title={translate('Tariff settings')} look="card">
        <Row title={translate('Tariffs')} value={zones ?? '--'} onPress={() => void editTariffs()} id="meter.tariffs" />
      </Section>
      <CostsSection costs={costs} />
      <HistoryCard holder={holder} meter="energy" heading={translate('Потребление')} />
      <HistoryCard holder={holder} meter="power" heading={translate('Мощность')} />
      <JournalSection holder={holder} />
      <DeviceFacts holder={holder} />
    </>
  );
});
