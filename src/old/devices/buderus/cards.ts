/*
 * Turns the state that a Buderus part reports into titled cards of finished texts. stateCards
 * finds the plans by the part's type code and has readLine look up and write each line. Control
 * units and cascades get one more card, built from maps whose keys carry the number of a circuit
 * or boiler.
 */
import { isJsonMap, type Json } from '../../../core/json/json';
import { entriesInOrder } from '../../../core/json/order';
import { readJsonPath } from '../../../core/json/read';
import { kindCodeOf } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { translate } from '../../../core/texts/translate';
import { buderusParts, type CardLine, cardPlans, cascadeBoilerLines, circuitLines, type Flags } from './cardPlans';
import { type Format, none } from './formats';

export interface StateCard {
  title: string;
  values: { label: string; value: string; isList: boolean }[];
}

/** Everything that a device of a Buderus installation reports, in cards. */
export function stateCards(device: ObjectRecord): StateCard[] {
  // No plans exist for 0, so a device without a kind code gets no cards.
  const kind = kindCodeOf(device) ?? 0;
  const state = device.json.state;
  const cards: StateCard[] = [];
  for (const { title, lines, section } of cardPlans[kind] ?? []) {
    const source = section ? readJsonPath([section], state, 'map') : state;
    if (section && !source) continue;
    cards.push({ title: translate(title), values: lines.map((line) => readLine(source, line)) });
  }
  if (kind === buderusParts.controlUnit) cards.push(...firstCircuit(state));
  // Before the card of the inputs and flags.
  if (kind === buderusParts.cascade) cards.splice(2, 0, boilersCard(state));
  return cards;
}

/** The card of the first heating circuit that a control unit reports. */
function firstCircuit(state: Json | undefined): StateCard[] {
  // The default pair leaves key undefined when there are no circuits, and the next line then
  // returns no card.
  const [[key, circuitState] = []] = entriesInOrder(readJsonPath(['heating_circuits_state'], state, 'map') ?? {});
  if (key === undefined || !isJsonMap(circuitState)) return [];
  const title = translate('Состояние отопительного контура {}', key.replace('circuit_', ''));
  return [{ title, values: circuitLines.map((line) => readLine(circuitState, line)) }];
}

/**
 * Boilers that aren't reported add no lines, but the card itself stays, even if empty.
 */
const boilersCard = (state: Json | undefined): StateCard => ({
  title: translate('Котлы 1…8'),
  values: ['1', '2', '3', '4', '5', '6', '7', '8'].flatMap((number) => {
    const boiler = readJsonPath(['boilers', `boiler_${number}`], state, 'map');
    if (!boiler) return [];
    return cascadeBoilerLines.map(([label, path, format]) => readLine(boiler, [label, path, format, number]));
  }),
});

function readLine(source: Json | undefined, [label, path, format, part]: CardLine): StateCard['values'][number] {
  const keys = path.split('.');
  const title = part === undefined ? translate(label) : translate(label, part);
  if (typeof format === 'function')
    return { label: title, value: format(readJsonPath(keys, source, 'map')) ?? none, isList: false };
  if (isFormat(format)) {
    const value = readJsonPath(keys, source, format.type);
    // Only undefined counts as missing, so a reported 0 is written. `none` also covers codes for
    // which write returns undefined.
    return { label: title, value: (value === undefined ? undefined : format.write(value)) ?? none, isList: false };
  }
  const setFlags = Object.keys(format).filter((flag) => readJsonPath([...keys, flag], source, 'boolean'));
  // The set merges flags that share a text.
  const names = [...new Set(setFlags.map((flag) => translate(format[flag]!)))];
  // With no flag set the joined text is empty, which `??` would let through; hence `||`.
  return { label: title, value: names.join('\n') || none, isList: true };
}

const isFormat = (format: Format | Flags): format is Format => typeof format.write === 'function';
