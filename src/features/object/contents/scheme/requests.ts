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

function reasonOf(circuit: CloudObject): string {
  const temperatureAt = (path: string) => formatTemperature(numberAt(circuit, path));
  switch (String(circuit.valueAt('settings.heat_request.mode'))) {
    case '1':
      return schemeText('app.schemeSenderMax', { value: temperatureAt('settings.coolant.max') });
    case '2': {
      const target = temperatureAt('dashboard.setpoint.value');
      const correction = numberAt(circuit, 'settings.heat_request.correction');
      if (!correction) return schemeText('app.schemeSenderRequiredPlain', { target });
      return schemeText('app.schemeSenderRequired', { target, correction: formatCorrection(correction) });
    }
    case '3':
      return schemeText('app.schemeSenderFixed', { value: temperatureAt('settings.heat_request.setpoint') });
    default:
      return '';
  }
}

/** Explains how a source, or its cascade, handles all requests to it. */
export function explainSource(model: SchemeModel, find: Find, id: number): Source {
  const { cascadeOrder, isCascadeEnabled, links } = model;
  const isCascade = cascadeOrder.includes(id);
  const source = find(id);
  const name = isCascade ? schemeText('controllers.object.cascade') : (source?.name ?? '');
  const refused = (why: string): Source => ({
    name,
    label: name,
    missing: schemeText('app.schemeNotServed'),
    explanation: schemeText(why),
    boilers: [],
  });
  if (!isCascade && source && isSwitchedOff(source)) return refused('app.schemeReceiverOff');
  if (isCascade && !isCascadeEnabled) return refused('app.schemeCascadeRefuses');
  if (!isCascade && source && !acceptsRequests(source)) return refused('app.schemeReceiverRefuses');

  const requests = links
    .filter(({ sourceId }) => (isCascade ? cascadeOrder.includes(sourceId) : sourceId === id))
    .flatMap(({ receiverId, requestValue: value }) =>
      value === undefined ? [] : [{ name: find(receiverId)?.name, value }],
    );
  const reported = (!isCascade && source && numberAt(source, 'dashboard.heat_request.in')) || 0;
  const highest = reported > 0 ? reported : Math.max(...requests.map(({ value }) => value));
  if (!Number.isFinite(highest))
    return { ...refused('app.schemeReceiverIdle'), missing: schemeText('app.schemeNoRequests') };

  const value = formatTemperature(highest);
  const sender = requests.find((request) => request.value === highest)?.name;
  const highestText = (key: string) =>
    sender ? schemeText(`${key}From`, { value, name: sender }) : schemeText(key, { value });
  if (isCascade) {
    const boilers = cascadeOrder.flatMap((boilerId) => {
      const boiler = find(boilerId);
      const maximum = boiler && numberAt(boiler, 'settings.coolant.max');
      return boiler ? [{ name: boiler.name, maximum, isTooWeak: maximum !== undefined && maximum < highest }] : [];
    });
    const weak = boilers.filter(({ isTooWeak }) => isTooWeak).map((boiler) => boiler.name);
    const warning = weak.length > 1 ? 'app.schemeBoilersLimited' : 'app.schemeBoilerLimited';
    return {
      name,
      label: schemeText('app.schemeDistributes'),
      value,
      missing: '—',
      explanation: highestText('app.schemeCascadeHighest'),
      boilers,
      warning: weak.length ? schemeText(warning, { names: weak.join(', '), value }) : undefined,
    };
  }

  const minimum = source && numberAt(source, 'settings.coolant.min');
  const maximum = source && numberAt(source, 'settings.coolant.max');
  const isAbove = maximum !== undefined && highest > maximum;
  const isBelow = minimum !== undefined && highest < minimum;
  const limits = isAbove ? 'app.schemeLimited' : isBelow ? 'app.schemeRaised' : 'app.schemeWithin';
  const range = `${formatTemperature(minimum)}…${formatTemperature(maximum)}`;
  return {
    name,
    label: schemeText('app.schemeProcessedAs'),
    value: formatTemperature(Math.min(Math.max(highest, minimum ?? -Infinity), maximum ?? Infinity)),
    missing: '—',
    explanation: `${highestText('app.schemeHighest')}, ${schemeText(limits, { range })}`,
    boilers: [],
  };
}
