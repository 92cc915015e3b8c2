/*
 * Puts the heat requests of a scheme into words, for the circuit that sends one or the source that
 * receives them. A sender is explained from its own values; a source from the links of the model,
 * with objects looked up through the given function. Both kinds of source check for a refusal
 * first, then for missing requests, and compute a temperature last. A source's result therefore
 * has either a value or a placeholder.
 */
import { numberAt } from '../../../../core/catalog/binding/metrics';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { HeatRequestLink, SchemeModel } from './model';
import { acceptsRequests, formatCorrection, formatTemperature, isSwitchedOff, schemeText } from './schemeRules';

type Find = (id: number) => CloudObject | undefined;

interface SenderExplanation {
  /** Undefined without a request. */
  value?: string;
  /**
   * Empty if the mode of the request is not a known one.
   */
  explanation: string;
}

interface SourceExplanation extends SenderExplanation {
  /**
   * Empty if the object of a single source can't be found.
   */
  name: string;
  /** The caption of the value. */
  label: string;
  /** Shown if there is no value. */
  placeholder?: string;
  /** The boilers, if the source is a cascade with requests. */
  boilers: { name: string; maximum?: number; isTooWeak: boolean }[];
  /**
   * Set if at least one boiler of a cascade can't reach the highest request.
   */
  warning?: string;
}

/** Explains which temperature a circuit requests, and why. */
export function explainSender(circuit: CloudObject): SenderExplanation {
  // Comes first, so a circuit that is switched off is explained as such even if it still reports a
  // request.
  if (isSwitchedOff(circuit)) return { explanation: schemeText('app.schemeSenderOff') };
  const request = numberAt(circuit, 'dashboard.heat_request.out') ?? 0;
  // A missing, zero or negative value means no request, the same rule by which the model leaves a
  // link without a value.
  if (request <= 0) return { explanation: schemeText('app.schemeSenderIdle') };
  return { value: formatTemperature(request), explanation: reasonOf(circuit) };
}

/**
 * Kept as strings because the setting is converted before the comparison, so 1 and '1' both match.
 */
const heatRequestModes = { maximum: '1', required: '2', fixed: '3' };

function reasonOf(circuit: CloudObject): string {
  const temperatureAt = (path: string) => formatTemperature(numberAt(circuit, path));
  switch (String(circuit.valueAt('settings.heat_request.mode'))) {
    case heatRequestModes.maximum:
      return schemeText('app.schemeSenderMax', { value: temperatureAt('settings.coolant.max') });
    case heatRequestModes.required: {
      const target = temperatureAt('dashboard.setpoint.value');
      const correction = numberAt(circuit, 'settings.heat_request.correction');
      // A correction of 0 is left out of the text like a missing one.
      if (!correction) return schemeText('app.schemeSenderRequiredPlain', { target });
      return schemeText('app.schemeSenderRequired', { target, correction: formatCorrection(correction) });
    }
    case heatRequestModes.fixed:
      return schemeText('app.schemeSenderFixed', { value: temperatureAt('settings.heat_request.setpoint') });
    default:
      return '';
  }
}

/** Explains how a source, or its cascade, handles all requests to it. */
export function explainSource(model: SchemeModel, find: Find, id: number): SourceExplanation {
  // Any id in the cascade's order leads to the cascade as a whole, because its boilers share the
  // requests.
  return model.cascadeOrder.includes(id) ? explainCascade(model, find) : explainSingleSource(model, find, id);
}

/** A cascade provides the highest requested temperature, unless its boilers are too weak. */
function explainCascade({ cascadeOrder, isCascadeEnabled, links }: SchemeModel, find: Find): SourceExplanation {
  const name = schemeText('controllers.object.cascade');
  if (!isCascadeEnabled) return withoutValue(name, 'app.schemeNotServed', 'app.schemeCascadeRefuses');
  // A circuit can name a certain boiler, while a request to the cascade itself is linked to its
  // first boiler found. Both kinds belong to the cascade, so links to any of its ids count.
  const requests = links.filter(({ sourceId }) => cascadeOrder.includes(sourceId));
  const highest = highestOf(requests);
  if (highest === undefined) return withoutValue(name, 'app.schemeNoRequests', 'app.schemeReceiverIdle');

  const value = formatTemperature(highest);
  const boilers = cascadeOrder.flatMap((id) => {
    const boiler = find(id);
    if (!boiler) return [];
    const maximum = numberAt(boiler, 'settings.coolant.max');
    // A boiler without a known maximum is listed but not called too weak. For a request of 70, a
    // maximum of 60 is too weak and one of 70 is enough.
    return [{ name: boiler.name, maximum, isTooWeak: maximum !== undefined && maximum < highest }];
  });
  const weakNames = boilers.filter(({ isTooWeak }) => isTooWeak).map((boiler) => boiler.name);
  const warningKey = weakNames.length > 1 ? 'app.schemeBoilersLimited' : 'app.schemeBoilerLimited';
  // The value remains the highest request even if some boilers can't reach it; the warning names
  // those instead.
  return {
    name,
    label: schemeText('app.schemeDistributes'),
    value,
    explanation: highestText('app.schemeCascadeHighest', highest, requests, find),
    boilers,
    warning: weakNames.length ? schemeText(warningKey, { names: weakNames.join(', '), value }) : undefined,
  };
}

/** A single source provides the highest requested temperature within its own limits. */
function explainSingleSource({ links }: SchemeModel, find: Find, id: number): SourceExplanation {
  const source = find(id);
  const name = source?.name ?? '';
  // Without an object both refusals are skipped, and the explanation rests on the links alone.
  if (source && isSwitchedOff(source)) return withoutValue(name, 'app.schemeNotServed', 'app.schemeReceiverOff');
  if (source && !acceptsRequests(source)) return withoutValue(name, 'app.schemeNotServed', 'app.schemeReceiverRefuses');
  const requests = links.filter(({ sourceId }) => sourceId === id);
  // A positive value reported by the source takes precedence over the links. A missing or zero one
  // falls back to the highest linked request.
  const reported = (source && numberAt(source, 'dashboard.heat_request.in')) ?? 0;
  const highest = reported > 0 ? reported : highestOf(requests);
  if (highest === undefined) return withoutValue(name, 'app.schemeNoRequests', 'app.schemeReceiverIdle');

  const minimum = source && numberAt(source, 'settings.coolant.min');
  const maximum = source && numberAt(source, 'settings.coolant.max');
  // With limits of 30 and 60, a request of 75 is limited to 60, one of 20 is raised to 30, and one
  // of 45 stays. A missing limit doesn't restrict its side, for which the infinite defaults below
  // provide.
  const isAbove = maximum !== undefined && highest > maximum;
  const isBelow = minimum !== undefined && highest < minimum;
  const limitKey = isAbove ? 'app.schemeLimited' : isBelow ? 'app.schemeRaised' : 'app.schemeWithin';
  const range = `${formatTemperature(minimum)}…${formatTemperature(maximum)}`;
  return {
    name,
    label: schemeText('app.schemeProcessedAs'),
    value: formatTemperature(Math.min(Math.max(highest, minimum ?? -Infinity), maximum ?? Infinity)),
    explanation: `${highestText('app.schemeHighest', highest, requests, find)}, ${schemeText(limitKey, { range })}`,
    boilers: [],
  };
}

/**
 * There is no value to caption here, so the label repeats the name.
 */
const withoutValue = (name: string, placeholderKey: string, reasonKey: string): SourceExplanation => ({
  name,
  label: name,
  placeholder: schemeText(placeholderKey),
  explanation: schemeText(reasonKey),
  boilers: [],
});

function highestOf(requests: readonly HeatRequestLink[]): number | undefined {
  // Skips links without a request but includes unserved ones. The check for an empty list matters
  // because Math.max without arguments returns -Infinity.
  const values = requests.flatMap(({ requestValue }) => requestValue ?? []);
  return values.length ? Math.max(...values) : undefined;
}

/** Names the highest request, and the circuit that sends it, if known. */
function highestText(key: string, highest: number, requests: readonly HeatRequestLink[], find: Find): string {
  const value = formatTemperature(highest);
  // Needs an exact match. If the source reports 60 while its links request 50 and 55, no sender is
  // named. If several circuits request the same value, the first link decides.
  const request = requests.find(({ requestValue }) => requestValue === highest);
  const name = request && find(request.receiverId)?.name;
  // Each key passed in needs a second text under the same key with From appended, which also takes
  // the name.
  return name ? schemeText(`${key}From`, { value, name }) : schemeText(key, { value });
}
