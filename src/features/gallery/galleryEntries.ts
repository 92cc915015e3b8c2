/*
 * Collects the controls that the gallery can show from the settings, tiles and service actions of
 * each type in the catalog. Everything passes through one function that names the kind of the
 * control and drops repeats, so the first type with a given control represents it. Two entries
 * that don't come from the catalog are added at the end. The labels serve as button texts and as
 * values in addresses.
 */
import { touchSetpoint } from '../../core/catalog/binding/controlBinding';
import type { Catalog } from '../../core/catalog/catalog';
import { type Control, type NumberControl, tileControls } from '../../core/catalog/controls';
import { type ServiceAction, serviceActions } from '../../core/catalog/serviceActions';
import { type CatalogEntry, parseEntry, settingsSections } from '../../core/catalog/settings';

/** A control of the gallery, and the type whose settings contain it. */
export interface GalleryEntry {
  type: number;
  entry: CatalogEntry;
  /** The kind of control, by which an address can open it. */
  label: string;
  /** The service action of the row, if it has one instead of a control. */
  action?: ServiceAction;
}

/** Every kind of control that the catalog uses, once for each caption or unit. */
export function galleryEntries(catalog: Catalog): GalleryEntry[] {
  // A Map keeps the order of insertion, which sets the order of the buttons and which entry is
  // first for its label.
  const entries = new Map<string, GalleryEntry>();
  const add = (type: number, entry: CatalogEntry, action?: ServiceAction) => {
    const { control, caption } = entry;
    // The control made for an action is only a placeholder of the unknown kind, so the action has
    // to decide the label.
    const label = action ? 'ServiceAction' : labelOf(control);
    // Numbers are told apart by unit and the rest by caption. Two numbers in °C share the key
    // "Swings:°C" whatever their captions, and only the first is kept.
    const key = `${label}:${control.kind === 'number' ? control.unit : caption}`;
    if (!entries.has(key)) entries.set(key, { type, entry, label, action });
  };
  for (const type of catalog.types.keys()) {
    for (const entry of catalog.view(type, settingsSections).flatMap(({ groups }) => groups.flat())) add(type, entry);
    for (const control of catalog.view(type, tileControls)) add(type, plainEntry('Управление', control));
    for (const action of catalog.view(type, serviceActions)) {
      const { id, caption, description } = action;
      add(type, plainEntry(caption, { kind: 'unknown', id, name: 'service' }, description), action);
    }
  }
  // An empty catalog gives type 0, so the two fixed entries are still added.
  const [firstType = 0] = catalog.types.keys();
  add(firstType, plainEntry('Временная уставка', temporarySetpoint));
  // Goes through the parser, unlike the other fixed entry, to show what it makes of a kind that
  // isn't among the labels. The texts are passed on unchanged.
  add(
    firstType,
    parseEntry(futureControl, (key) => key),
  );
  return [...entries.values()];
}

export const plainEntry = (caption: string, control: Control, description?: string): CatalogEntry => ({
  caption,
  description,
  control,
  conditions: [],
  requires: [],
});

/**
 * Keeps the id of the touch setpoint, by which its label and its sample values are chosen.
 */
const temporarySetpoint: NumberControl = { ...touchSetpoint, unit: '°C', min: 5, max: 35, step: 1, precision: 1 };

const futureControl = {
  id: 'future-control',
  kind: 'future-kind',
  caption: 'Настройка из новой версии',
  description: 'Описание настройки, которую веб уже показывает.',
};

/**
 * Covers the kinds that the switch below doesn't handle. The three kinds of time share a label and
 * so share one button.
 */
const labels = {
  geolocation: 'Geolocation',
  tariffs: 'TariffsCalculator',
  'boiler-model': 'BoilerBrandModel',
  circuits: 'CircuitToggles',
  contacts: 'Contacts',
  readout: 'Readout',
  action: 'Button',
  otc: 'OtcCurve',
  color: 'ColorPicker',
  modes: 'RadioButtons',
  time: 'DateTime',
  clock: 'DateTime',
  datetime: 'DateTime',
  objects: 'SelectableMultiObject',
  object: 'SelectableObject',
  text: 'Text',
  password: 'Password',
  toggle: 'Toggle',
  unknown: 'Unknown',
} as const;

function labelOf(control: Control): string {
  switch (control.kind) {
    case 'range':
      // Anything without an upper handle counts as "lower".
      return `Range ${control.lower && control.upper ? 'both' : control.upper ? 'upper' : 'lower'}`;
    case 'schedule':
      return `Schedule ${control.slot}`;
    case 'select':
      return control.path === 'otc.number' ? 'PZA' : 'Select';
    case 'number':
      return control.id === touchSetpoint.id ? 'SwingsSum' : 'Swings';
    default:
      return labels[control.kind];
  }
}
