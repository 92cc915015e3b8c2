import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { HolderProps } from '../../../controls/old/showRecord';
import { showFailure } from '../../../controls/showFailure';
import { UnsavedGuard } from '../../../controls/UnsavedGuard';
import { Commands } from '../../../core/api/old/commands';
import { twoDigits } from '../../../core/texts/dateText';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { pickDateTime } from '../../../ui/dates/pickDateTime';
import { writeNumber } from '../../../ui/fields/number';
import { pickNumber } from '../../../ui/fields/pickNumber';
import { TitleBar } from '../../../ui/frames/TitleBar';
import { PageFrame } from '../../../ui/navigation/PageFrame';
import { OptionRow } from '../../../ui/rows/OptionRow';
import { Row } from '../../../ui/rows/Row';
import { Section } from '../../../ui/rows/Section';
import { useServices } from '../../../ui/services';
import { bindMeter } from './meterSetting';
import { isGap, type TariffZone, TariffZones, zoneNumbers } from './tariffZones';

const countOptions = zoneNumbers.map((count) => ({ value: count, label: String(count) }));

/** The tariff zones of an electricity meter: prices by the time of day. */
export default observer(function TariffZonesPage({ holder, close }: HolderProps & { close: () => void }) {
  const { app } = useServices();
  const [zones] = useState(() => new TariffZones(holder, new Commands(app.oldCabinet)));
  const showGapNotice = () =>
    app.notices.show({
      title: translate('Диапазоны тарифов должны полностью охватывать 24-часовой интервал.'),
      tone: 'error',
    });
  const save = async () => {
    if (!zones.canSave) return showGapNotice();
    // Saving is completed even if the user leaves the app now.
    const endWork = app.foreground.keepActive();
    try {
      await zones.save();
      close();
    } catch (failure) {
      if (isGap(failure)) showGapNotice();
      else showFailure(app.notices, failure);
    } finally {
      endWork();
    }
  };
  const action = (
    <Button
      kind="text"
      label={translate('Save')}
      isBusy={zones.isSaving}
      isDisabled={!zones.canSave}
      onPress={() => void save()}
      id="editor.save"
    />
  );
  return (
    <PageFrame bar={<TitleBar title={translate('Tariffs')} action={action} />}>
      <UnsavedGuard draft={zones} save={save} />
      <Section title={translate('Tariff settings')} look="card">
        <OptionRow
          title={translate('Tariff count')}
          options={countOptions}
          bound={bindMeter(holder, 'lk_settings.amount_tariffs', 'integer')}
          id="meter.tariffs.count"
        />
      </Section>
      {/* An edit would be lost when the page closes. */}
      <div inert={zones.isSaving}>
        {zones.editedZones.map((zone, at) => (
          <ZoneSection key={at} zone={zone} number={at + 1} onChange={(changes) => zones.change(at, changes)} />
        ))}
      </div>
    </PageFrame>
  );
});

interface ZoneSectionProps {
  zone: TariffZone;
  number: number;
  onChange: (changes: TariffZone) => void;
}

const maxPrice = 1_000_000;

const ZoneSection = observer(function ZoneSection({ zone, number, onChange }: ZoneSectionProps) {
  const { navigator } = useServices();
  const { price } = zone;
  const title = translate('Стоимость 1 кВт·ч');
  const pickPrice = async () => {
    const range = { min: 0, max: maxPrice, step: 1, decimals: 2 };
    const pickedPrice = await pickNumber(navigator, { ...range, title, value: price });
    if (pickedPrice !== undefined) onChange({ price: pickedPrice });
  };
  const timeRow = (end: 'start' | 'end', label: string) => {
    const minutes = zone[end];
    const pickTime = async () => {
      const value = { year: 2000, month: 1, day: 1, ...clockOf(minutes ?? 0), second: 0 };
      const time = await pickDateTime(navigator, { kind: 'time', title: label, value });
      if (time) onChange({ [end]: time.hour * 60 + time.minute });
    };
    return (
      <Row
        title={label}
        value={timeOfDay(minutes)}
        onPress={() => void pickTime()}
        id={`meter.tariff.${number}.${end}`}
      />
    );
  };
  return (
    <Section title={title} look="card">
      <Row
        title={(price === undefined ? '--' : writeNumber(price, 2)) + translate(' Р')}
        onPress={() => void pickPrice()}
        id={`meter.tariff.${number}.price`}
      />
      {timeRow('start', translate('Действует с'))}
      {timeRow('end', translate('Действует до'))}
    </Section>
  );
});

const clockOf = (minutes: number) => ({ hour: Math.floor(minutes / 60) % 24, minute: minutes % 60 });

function timeOfDay(minutes: number | undefined): string {
  if (minutes === undefined) return '--';
  const { hour, minute } = clockOf(minutes);
  return `${twoDigits(hour)}:${twoDigits(minute)}`;
}
