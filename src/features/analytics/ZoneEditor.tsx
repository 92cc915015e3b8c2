import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { catalogText } from '../../core/texts/catalogTexts';
import { Button } from '../../ui/basics/Button';
import { Palette } from '../../ui/colours/Palette';
import { Swatch } from '../../ui/colours/Swatch';
import { limitText } from '../../ui/fields/inputFilters';
import { numberPad } from '../../ui/fields/numberPad';
import { TextField } from '../../ui/fields/TextField';
import { TitleBar } from '../../ui/frames/TitleBar';
import { useHolder } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import styles from './analytics.module.css';
import type { TemplateRecord } from './analyticsRecord';
import { Pills } from './Pills';
import { ProgressAndErrors } from './ProgressAndErrors';
import { defaultColour, defaultZoneType, stateName, type Zone, zoneTypeOf, zoneTypes } from './template';

interface ZoneEditorProps {
  record: TemplateRecord;
  /** The zone to edit; a new one is created without it. */
  zone?: Zone;
  close: () => void;
}

const colours = ['9575CD', 'FF5722', '4CAF50', '2196F3', 'FFC107', 'E91E63'];
const statesColour = 'FF5722';

const text = (key: string) => catalogText(`controllers.analyticsTemplate.${key}`);

/** Parses a number with a decimal comma or point; NaN if it is invalid. */
function readNumber(typed: string): number {
  const number = typed.trim().replaceAll(',', '.');
  return number ? Number(number) : Number.NaN;
}

/** Parses the typed limits; undefined unless they are a range. */
function readLimits(typed: { min: string; max: string }): { min: number; max: number } | undefined {
  const [min, max] = [readNumber(typed.min), readNumber(typed.max)];
  return Number.isFinite(min) && Number.isFinite(max) && min <= max ? { min, max } : undefined;
}

/** Edits the type, name, limits and colour of a zone. */
export const ZoneEditor = observer(function ZoneEditor({ record, zone, close }: ZoneEditorProps) {
  const [draft, setDraft] = useState(() => ({
    type: zone?.type ?? defaultZoneType,
    name: zone?.name ?? '',
    min: String(zone?.min ?? 0),
    max: String(zone?.max ?? 100),
    colour: zone?.colour ?? defaultColour,
    states: zone?.states ?? [],
  }));
  // The template's page and its editor don't show each other's failures.
  useHolder(() => ({ open: () => record.work.clearFailure(), close: () => record.work.clearFailure() }));
  const change = (changes: Partial<typeof draft>) => setDraft({ ...draft, ...changes });
  const { type, name, colour, states } = draft;
  const zoneType = zoneTypeOf(type);
  const isOfStates = !!zoneType?.states.length;
  const limits = readLimits(draft);
  const isValid = !!zoneType && !!name.trim() && (isOfStates || !!limits) && /^[\da-f]{6}$/i.test(colour);
  const isDisabled = !record.work.canBegin;

  const chooseType = (newType: number) =>
    change({ type: newType, colour: zoneTypeOf(newType)?.states.length ? statesColour : defaultColour, states: [] });
  const toggleState = (code: number) =>
    change({ states: states.includes(code) ? states.filter((other) => other !== code) : [...states, code] });
  const save = async () => {
    const isSaved = await record.saveZone(
      { name: name.trim(), type, colour: colour.toLowerCase(), ...limits, states },
      zone,
    );
    if (isSaved) close();
  };
  const limitField = (end: 'min' | 'max', label: string) => (
    <TextField
      label={`${label} ${zoneType?.unit ? catalogText(zoneType.unit) : ''}`.trimEnd()}
      value={draft[end]}
      onChange={(typed) => change({ [end]: typed })}
      selectsAll
      inputMode={numberPad(2, true)}
      autoComplete="off"
      isDisabled={isDisabled}
      id={`analytics.zone.${end}`}
    />
  );
  return (
    <PageFrame bar={<TitleBar title={zone ? text('zones') : catalogText('app.zoneAdd')} />}>
      <ProgressAndErrors source={record.loading} work={record.work} />
      <div className={styles.form}>
        <div className={styles.fields}>
          <p>{text('zoneType')}</p>
          <Pills
            label={text('zoneType')}
            options={zoneTypes.map(({ id, name: key }) => ({ value: id, label: catalogText(key) }))}
            selected={[type]}
            isDisabled={isDisabled || !!zone}
            onPress={chooseType}
            id="analytics.zone.type"
          />
          <TextField
            label={text('zoneName')}
            value={name}
            onChange={(typed) => change({ name: typed })}
            filter={limitText({ characters: 64 })}
            autoComplete="off"
            isDisabled={isDisabled}
            id="analytics.zone.name"
          />
          {isOfStates ? (
            <Pills
              label={catalogText(zoneType.name)}
              options={zoneType.states.map((code) => ({ value: code, label: stateName(code) }))}
              selected={states}
              isDisabled={isDisabled}
              onPress={toggleState}
              id="analytics.zone.state"
            />
          ) : (
            <>
              {limitField('min', text('zoneMin'))}
              {limitField('max', text('zoneMax'))}
            </>
          )}
          {!isOfStates && !limits && (
            <p className={styles.invalid} role="alert">
              {text('zoneInvalid')}
            </p>
          )}
          <ColourFields
            colour={colour}
            onChange={(newColour) => change({ colour: newColour })}
            isDisabled={isDisabled}
          />
          <Button
            label={catalogText('app.save')}
            isBusy={record.work.isRunning}
            isDisabled={!isValid || (isDisabled && !record.work.isRunning)}
            onPress={() => void save()}
            id="analytics.zone.save"
          />
        </div>
      </div>
    </PageFrame>
  );
});

interface ColourFieldsProps {
  /** Six hexadecimal digits. */
  colour: string;
  onChange: (colour: string) => void;
  isDisabled: boolean;
}

const ColourFields = observer(function ColourFields({ colour, onChange, isDisabled }: ColourFieldsProps) {
  return (
    <>
      <p>{text('zoneColor')}</p>
      <Palette
        label={text('zoneColor')}
        entries={colours.map((value) => ({
          value,
          label: `#${value}`,
          look: (isChosen) => <Swatch colour={`#${value}`} size={36} isChosen={isChosen} />,
        }))}
        value={colour.toUpperCase()}
        onChoose={onChange}
        isDisabled={isDisabled}
        id="analytics.zone.swatch"
      />
      <TextField
        label={`${text('zoneColor')} (HEX)`}
        value={colour}
        onChange={onChange}
        filter={limitText({ characters: 6 })}
        autoComplete="off"
        isDisabled={isDisabled}
        id="analytics.zone.color"
      />
    </>
  );
});
