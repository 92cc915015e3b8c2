import { numberAt } from '../../../../core/catalog/binding/metrics';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { SchemeModel } from './model';
import { acceptsRequests, formatCorrection, formatTemperature, isSwitchedOff, schemeText } from './schemeRules';

type Find = (id: number) => CloudObject | undefined;

interface Explanation {
  /** Undefined without a request. */
  value?: string;
  explanation: string;
}

interface Source extends Explanation {
  name: string;
  label: string;
  /** The placeholder for a missing value. */
  missing: string;
  /** The boilers, if the source is a cascade with requests. */
  boilers: { name: string; maximum?: number; isTooWeak: boolean }[];
  warning?: string;
}

/** Explains which temperature a circuit requests, and why. */
export function explainSender(circuit: CloudObject): Explanation {
  if (isSwitchedOff(circuit)) return { explanation: schemeText('app.schemeSenderOff') };
  const request = numberAt(circuit, 'dashboard.heat_request.out') ?? 0;
  if (request <= 0) return { explanation: schemeText('app.schemeSenderIdle') };
  return { value: formatTemperature(request), explanation: reasonOf(circuit) };
}

const heatRequestModes = { maximum: '1', required: '2', fixed: '3' };

function reasonOf(circuit: CloudObject): string {
  const temperatureAt = (path: string) => formatTemperature(numberAt(circuit, path));
  switch (String(circuit.valueAt('settings.heat_request.mode'))) {
    case heatRequestModes.maximum:
      return schemeText('app.schemeSenderMax', { value: temperatureAt('settings.coolant.max') });
    case heatRequestModes.required: {
      const target = temperatureAt('dashboard.setpoint.value');
      const correction = numberAt(circuit, 'settings.heat_request.correction');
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
export function explainSource(model: SchemeModel, find: Find, id: number): Source {
  const { cascadeOrder, isCascadeEnabled, links } = model;
  const isCascade = cascadeOrder.includes(id);
  const source = isCascade ? undefined : find(id);
  const name = isCascade ? schemeText('controllers.object.cascade') : (source?.name ?? '');
  const refused = (reasonKey: string): Source => ({
    name,
    label: name,
    missing: schemeText('app.schemeNotServed'),
    explanation: schemeText(reasonKey),
    boilers: [],
  });
  if (isCascade && !isCascadeEnabled) return refused('app.schemeCascadeRefuses');
  if (source && isSwitchedOff(source)) return refused('app.schemeReceiverOff');
  if (source && !acceptsRequests(source)) return refused('app.schemeReceiverRefuses');

  const requests = links
    .filter(({ sourceId }) => (isCascade ? cascadeOrder.includes(sourceId) : sourceId === id))
    .flatMap(({ receiverId, requestValue: value }) =>
      value === undefined ? [] : [{ name: find(receiverId)?.name, value }],
    );
  const reported = (source && numberAt(source, 'dashboard.heat_request.in')) || 0;
  const highest = reported > 0 ? reported : Math.max(...requests.map(({ value }) => value));
  if (!Number.isFinite(highest))
    return { ...refused('app.schemeReceiverIdle'), missing: schemeText('app.schemeNoRequests') };

  const value = formatTemperature(highest);
  const sender = requests.find((request) => request.value === highest)?.name;
  const highestText = (key: string) =>
    sender ? schemeText(`${key}From`, { value, name: sender }) : schemeText(key, { value });
  if (isCascade)
    return {
      name,
      label: schemeText('app.schemeDistributes'),
      value,
      missing: '—',
      explanation: highestText('app.schemeCascadeHighest'),
      ...compareBoilers(cascadeOrder, find, highest),
    };
  const { processed, limitText } = limitRequest(source, highest);
  return {
    name,
    label: schemeText('app.schemeProcessedAs'),
    value: formatTemperature(processed),
    missing: '—',
    explanation: `${highestText('app.schemeHighest')}, ${limitText}`,
    boilers: [],
  };
}

/** The boilers of a cascade, with a warning if some can't reach the requested temperature. */
function compareBoilers(ids: readonly number[], find: Find, requested: number): Pick<Source, 'boilers' | 'warning'> {
  const boilers = ids.flatMap((id) => {
    const boiler = find(id);
    const maximum = boiler && numberAt(boiler, 'settings.coolant.max');
    return boiler ? [{ name: boiler.name, maximum, isTooWeak: maximum !== undefined && maximum < requested }] : [];
  });
  const weakNames = boilers.filter(({ isTooWeak }) => isTooWeak).map(({ name }) => name);
  if (!weakNames.length) return { boilers };
  const key = weakNames.length > 1 ? 'app.schemeBoilersLimited' : 'app.schemeBoilerLimited';
  return { boilers, warning: schemeText(key, { names: weakNames.join(', '), value: formatTemperature(requested) }) };
}

/** Brings a request into the limits of its source. */
function limitRequest(source: CloudObject | undefined, requested: number): { processed: number; limitText: string } {
  const minimum = source && numberAt(source, 'settings.coolant.min');
  const maximum = source && numberAt(source, 'settings.coolant.max');
  const isAbove = maximum !== undefined && requested > maximum;
  const isBelow = minimum !== undefined && requested < minimum;
  const key = isAbove ? 'app.schemeLimited' : isBelow ? 'app.schemeRaised' : 'app.schemeWithin';
  const range = `${formatTemperature(minimum)}…${formatTemperature(maximum)}`;
  return {
    processed: Math.min(Math.max(requested, minimum ?? -Infinity), maximum ?? Infinity),
    limitText: schemeText(key, { range }),
  };
}
