import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { perAccount } from '../accounts';
import { type AnswerMap, requireFound, idsIn, pageOf, refuse } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import type { Home } from '../home';
import { nextId } from '../liveDocuments';
import { reportFormats, type ReportTable } from '../reportFiles';
import {
  isZoneFor,
  type Binding,
  isZone,
  noData,
  outsideZones,
  overlapError,
  type Template,
  timesInZones,
  type Zone,
} from '../reports';
import { isSystem } from '../selection';

interface Report extends AnswerMap {
  id: number;
  template: number;
  name: string;
  period: { raraz: number; end: number };
  created_at: number;
}

const day = 24 * 3_600_000;
/** How long a report takes. */
const reportTime = 2000;
const longestName = 64;

/** Templates assign zones to objects; reports tell how long each object was in them. */
export function analytics(cloud: Cloud) {
  serveTemplates(cloud);
  serveZones(cloud);
  serveBindings(cloud);
  serveReports(cloud);
}

const dataOf = perAccount(({ home }) => {
  const templates = new Map<number, Template>();
  const reports = new Map<number, Report>();
  const sample = sampleTemplate(home);
  if (sample) {
    templates.set(sample.id, sample);
    const midnight = Math.floor(Date.now() / day) * day - day / 8;
    reports.set(1, makeReport(home, 1, sample, midnight - 7 * day, midnight - 1));
  }
  return { templates, reports };
});
const templateOf = ({ user, id }: Exchange) => requireFound(dataOf(user).templates.get(id), 'templateNotFound');
const reportOf = (exchange: Exchange, id = exchange.id) =>
  requireFound(dataOf(exchange.user).reports.get(id), 'reportNotFound');

function serveTemplates(cloud: Cloud) {
  cloud.newCabinet('GET', 'analytics/analytics', ({ user, params }) => {
    const { pageItems, pagination } = pageOf([...dataOf(user).templates.values()], checkedPageParams(params));
    const entries = pageItems.map(
      ({ id, name, objects }) => [id, { id, name, objects_count: objects.length }] as const,
    );
    return { analytics_templates: new Map(entries), pagination };
  });

  cloud.newCabinet('GET', 'analytics/analytics/:id', (exchange) => {
    const { id, name, objects, zones, bindings } = templateOf(exchange);
    return { id, name, objects: recordsOf(exchange.user.home, objects), zones: byId(zones), bindings };
  });

  cloud.newCabinet('POST', 'analytics/analytics', ({ user, params }) => {
    const { templates } = dataOf(user);
    const id = nextId(templates.keys());
    templates.set(id, { id, name: nameIn(params), objects: [], zones: [], bindings: [] });
    return { id };
  });
  cloud.newCabinet('PATCH', 'analytics/analytics/:id', (exchange) => {
    templateOf(exchange).name = nameIn(exchange.params);
    return {};
  });
  cloud.newCabinet('DELETE', 'analytics/analytics/:id', (exchange) => {
    const { templates, reports } = dataOf(exchange.user);
    templates.delete(templateOf(exchange).id);
    for (const report of reports.values()) if (report.template === exchange.id) reports.delete(report.id);
    return {};
  });

  cloud.newCabinet('POST', 'analytics/analytics/:id/objects', (exchange) => {
    const template = templateOf(exchange);
    const ids = idsIn(exchange.params.ids);
    const { objects } = exchange.user.home;
    if (!ids.every((id) => objects.has(id) && !isSystem(objects.get(id)!))) return refuse('noAccessToObject');
    template.objects = [...new Set([...template.objects, ...ids])];
    return {};
  });
  cloud.newCabinet('DELETE', 'analytics/analytics/:id/objects', (exchange) => {
    const template = templateOf(exchange);
    const ids = idsIn(exchange.params.ids);
    template.objects = template.objects.filter((id) => !ids.includes(id));
    template.bindings = template.bindings.filter(({ object_id: id }) => !ids.includes(id));
    return {};
  });
}

/** Changes a template, unless its zones would then overlap. */
function changeTemplate(template: Template, changes: Partial<Template>) {
  const error = overlapError({ ...template, ...changes });
  if (error) throw refuse(error);
  Object.assign(template, changes);
}

function zoneIn({ name, zone_type, color, settings, ...unknownParams }: JsonMap, id: number): Zone {
  const zone = { id, name, zone_type, color, settings } as Zone;
  if (Object.keys(unknownParams).length || !isZone(zone)) throw refuse('invalidData');
  return zone;
}

function serveZones(cloud: Cloud) {
  cloud.newCabinet('POST', 'analytics/analytics/:id/zones', (exchange) => {
    const template = templateOf(exchange);
    const id = nextId(template.zones.map((zone) => zone.id));
    template.zones.push(zoneIn(exchange.params, id));
    return { id };
  });
  cloud.newCabinet('PUT', 'analytics/analytics/:id/zones/:zone', (exchange) => {
    const template = templateOf(exchange);
    const id = Number(exchange.names.zone);
    if (!template.zones.some((zone) => zone.id === id)) return refuse('zoneNotFound');
    const changedZone = zoneIn(exchange.params, id);
    const { objects } = exchange.user.home;
    changeTemplate(template, {
      zones: template.zones.map((zone) => (zone.id === id ? changedZone : zone)),
      bindings: template.bindings.filter(
        ({ zone_id: zone, object_id: object }) => zone !== id || isZoneFor(changedZone, objects.get(object)),
      ),
    });
    return {};
  });
  cloud.newCabinet('DELETE', 'analytics/analytics/:id/zones', (exchange) => {
    const template = templateOf(exchange);
    const ids = idsIn(exchange.params.zone_ids);
    if (!ids.every((id) => template.zones.some((zone) => zone.id === id))) return refuse('zoneNotFound');
    template.zones = template.zones.filter(({ id }) => !ids.includes(id));
    template.bindings = template.bindings.filter(({ zone_id: id }) => !ids.includes(id));
    return {};
  });
}

function serveBindings(cloud: Cloud) {
  cloud.newCabinet('POST', 'analytics/analytics/:id/bindings', (exchange) => {
    const template = templateOf(exchange);
    const bindings = bindingsIn(exchange.params);
    for (const { zone_id: id, object_id: object } of bindings) {
      const zone = requireFound(
        template.zones.find((one) => one.id === id),
        'zoneNotFound',
      );
      if (!template.objects.includes(object)) return refuse('objectNotInTemplate');
      if (!isZoneFor(zone, exchange.user.home.objects.get(object))) return refuse('invalidData');
    }
    changeTemplate(template, {
      bindings: [...template.bindings.filter((one) => !includesBinding(bindings, one)), ...bindings],
    });
    return {};
  });
  cloud.newCabinet('DELETE', 'analytics/analytics/:id/bindings', (exchange) => {
    const template = templateOf(exchange);
    const bindings = bindingsIn(exchange.params);
    template.bindings = template.bindings.filter((one) => !includesBinding(bindings, one));
    return {};
  });
}

function serveReports(cloud: Cloud) {
  cloud.newCabinet('GET', 'analytics/reports', ({ user, params: { analytics_template_id: template, ...params } }) => {
    if (!dataOf(user).templates.has(Number(template))) return refuse('templateNotFound');
    const templateReports = [...dataOf(user).reports.values()].filter((report) => report.template === Number(template));
    const { pageItems, pagination } = pageOf(templateReports.toReversed(), checkedPageParams(params));
    const entries = pageItems.map(
      ({ id, name, period, created_at }) => [id, { id, name, period, created_at }] as const,
    );
    return { reports: new Map(entries), pagination };
  });
  cloud.newCabinet('GET', 'analytics/reports/:id', (exchange) => {
    const { template: _, ...report } = reportOf(exchange);
    return report;
  });
  cloud.newCabinet('DELETE', 'analytics/reports/:id', (exchange) => {
    dataOf(exchange.user).reports.delete(reportOf(exchange).id);
    return {};
  });

  cloud.newCabinet('POST', 'analytics/analytics/:id/reports', (exchange) => {
    const template = templateOf(exchange);
    const { period_raraz: begin, period_end: end, ...unknownParams } = exchange.params;
    const isPeriod = Number.isInteger(begin) && Number.isInteger(end) && Number(begin) < Number(end);
    if (!isPeriod || Object.keys(unknownParams).length) return refuse('invalidParameters');
    if (!template.objects.length) return refuse('templateWithoutObjects');
    if (!template.zones.length || !template.bindings.length) return refuse('templateWithoutZones');
    const { reports } = dataOf(exchange.user);
    setTimeout(() => {
      const id = nextId(reports.keys());
      reports.set(id, makeReport(exchange.user.home, id, template, Number(begin), Number(end)));
    }, reportTime);
    return {};
  });

  cloud.newCabinet('GET', 'analytics/reports/download', (exchange) => {
    const { ids, format, ...unknownParams } = exchange.params;
    const reportFormat = Object.hasOwn(reportFormats, String(format)) ? reportFormats[String(format)] : undefined;
    if (!reportFormat || !/^\d+(,\d+)*$/.test(String(ids)) || Object.keys(unknownParams).length)
      return refuse('invalidParameters');
    const reports = String(ids)
      .split(',')
      .map((id) => reportOf(exchange, Number(id)));
    const name = reports.length === 1 ? `report-${reports[0]!.id}` : 'reports';
    return new Response(reportFormat.write(reports.map(tableOf)), {
      headers: {
        'content-type': reportFormat.type,
        'content-disposition': `attachment; filename="${name}.${String(format)}"`,
      },
    });
  });
}

const byId = <T extends { id: number }>(records: readonly T[]) =>
  new Map(records.map((record) => [record.id, record as unknown as JsonMap]));

/** The records of these objects and of their controllers. */
function recordsOf(home: Home, ids: readonly number[]) {
  const objects = ids.map((id) => home.objects.get(id)).filter((object) => object !== undefined);
  const systems = objects.map((object) => home.systemOf(object)).filter((system) => system !== undefined);
  return new Map<number, AnswerMap>([
    ...systems.map(({ id, name, type }): [number, AnswerMap] => [Number(id), { id, name, type }]),
    ...objects.map(({ id, name, type, system_id }): [number, AnswerMap] => [Number(id), { id, name, type, system_id }]),
  ]);
}

function checkedPageParams(params: JsonMap): JsonMap {
  const { page, per_page, ...unknownParams } = params;
  if (Object.keys(unknownParams).length || ![page, per_page].every((value) => Number(value ?? 1) > 0))
    throw refuse('invalidParameters');
  return params;
}

function nameIn({ name, ...unknownParams }: JsonMap): string {
  if (Object.keys(unknownParams).length) throw refuse('invalidParameters');
  if (typeof name !== 'string' || !name.trim() || name.length > longestName) throw refuse('invalidName');
  return name;
}

function bindingsIn({ bindings, ...unknownParams }: JsonMap): Binding[] {
  const isValid = (one: Json) =>
    isJsonMap(one) &&
    Object.keys(one).toSorted().join() === 'object_id,zone_id' &&
    Object.values(one).every(Number.isInteger);
  if (!Array.isArray(bindings) || !bindings.length || !bindings.every(isValid) || Object.keys(unknownParams).length)
    throw refuse('invalidParameters');
  return bindings as Binding[];
}
const includesBinding = (list: readonly Binding[], binding: Binding) =>
  list.some((other) => other.zone_id === binding.zone_id && other.object_id === binding.object_id);

/** Creates a report, with a snapshot of names, zones and times. */
function makeReport(home: Home, id: number, template: Template, begin: number, end: number): Report {
  return {
    id,
    template: template.id,
    name: template.name,
    period: { raraz: begin, end },
    created_at: Date.now(),
    objects: recordsOf(home, template.objects),
    zones: byId(template.zones.map((zone) => ({ ...zone }))),
    values: timesInZones(home, template, begin, end),
  };
}

function tableOf({ name, period, objects, zones, values }: Report): ReportTable {
  const dateOf = (time: number) => new Date(time).toISOString().slice(0, 10);
  const nameOf = (records: unknown, id: unknown) => String((records as Map<unknown, JsonMap>).get(id)?.name ?? '-');
  const zoneName = (id: unknown) => {
    if (id === noData) return 'No data';
    return id === outsideZones ? 'Outside' : nameOf(zones, id);
  };
  const rows = (values as AnswerMap[]).map(({ object_id, zone_id, value_seconds: seconds }) => [
    nameOf(objects, object_id),
    zoneName(zone_id),
    `${(Number(seconds) / 3600).toFixed(2)} h`,
  ]);
  return { title: `${name}, ${dateOf(period.raraz)} - ${dateOf(period.end)}`, rows };
}

/** A sample template for temperatures, if the home has the sensors for it. */
function sampleTemplate(home: Home): Template | undefined {
  const objects = [33, 518, 27];
  if (!objects.every((id) => home.objects.has(id))) return undefined;
  const zone = (id: number, name: string, color: string, min: number, max: number): Zone => ({
    id,
    name,
    zone_type: 1,
    color,
    settings: { min, max },
  });
  const zones = [zone(1, 'Comfortable', '4caf50', 20, 24), zone(2, 'Cool', '42a5f5', 10, 20)];
  const bindings = zones.flatMap(({ id }) => objects.map((object_id) => ({ zone_id: id, object_id })));
  return { id: 1, name: 'Warm enough?', objects, zones, bindings };
}
