import { showFailure } from '../../controls/showFailure';
import { rethrowAsDoubt } from '../../core/api/errors';
import { failureText } from '../../core/api/errorTexts';
import type { JsonMap } from '../../core/json/json';
import { mergeChanges } from '../../core/json/merge';
import { Loading, reloadAndRethrow } from '../../core/loading';
import { TaskRunner } from '../../core/taskRunner';
import type { AnalyticsServices } from './analyticsList';
import {
  canBind,
  isBound,
  canOrderReport,
  readTemplate,
  type Template,
  type TemplateObject,
  unboundObjects,
  writeZone,
  type Zone,
} from './template';

/** One template or report. */
export class AnalyticsRecord<T extends { name: string }> {
  readonly loading: Loading<T>;
  readonly work: TaskRunner;
  protected readonly newCabinet: AnalyticsServices['newCabinet'];

  constructor({ newCabinet, notices }: AnalyticsServices, path: string, read: (json: JsonMap) => T) {
    this.newCabinet = newCabinet;
    this.loading = new Loading(async () => read(await newCabinet.v3Call(path, 'GET')));
    const { loading } = this;
    this.work = new TaskRunner({
      isReady: () => loading.state === 'loaded',
      tellLate: (failure) => showFailure(notices, failure, loading.value?.name, failureText),
    });
  }

  open(): void {
    void this.loading.load();
  }

  close(): void {
    this.work.detach();
    this.loading.close();
  }
}

/** One template. Its changes resolve to whether they succeeded. */
export class TemplateRecord extends AnalyticsRecord<Template> {
  private readonly path: string;

  constructor(services: AnalyticsServices, id: number) {
    const path = `analytics/analytics/${id}`;
    super(services, path, readTemplate);
    this.path = path;
  }

  rename(name: string): Promise<boolean> {
    return this.change('PATCH', '', { name });
  }

  addObjects(ids: readonly number[]): Promise<boolean> {
    return this.change('POST', '/objects', { ids: [...ids] });
  }

  removeObject({ id }: TemplateObject): Promise<boolean> {
    return this.change('DELETE', '/objects', { ids: [id] });
  }

  /** Binds an object to a zone, or unbinds it. */
  async toggleBinding(object: TemplateObject, zone: Zone): Promise<boolean> {
    const template = this.loading.value;
    if (!template || !canBind(object, zone)) return false;
    return this.bind(zone, [object], isBound(template, object, zone) ? 'DELETE' : 'POST');
  }

  async bindAll(zone: Zone): Promise<boolean> {
    const objects = this.loading.value ? unboundObjects(this.loading.value, zone) : [];
    return objects.length > 0 && this.bind(zone, objects, 'POST');
  }

  /** @param original the zone as the user opened it, unless it is new */
  saveZone(zone: Omit<Zone, 'id'>, original?: Zone): Promise<boolean> {
    if (!original)
      return this.follow(() =>
        this.newCabinet.v3Call(`${this.path}/zones`, 'POST', writeZone(zone)).catch(rethrowAsDoubt),
      );
    const { id } = original;
    return this.change('PUT', `/zones/${id}`, async () => {
      // The cloud takes only whole zones, and others may have changed this one, so the edits are merged.
      const { zones } = readTemplate(await this.newCabinet.v3Call(this.path, 'GET'));
      const storedZone = zones.find((other) => other.id === id);
      return mergeChanges(writeZone(original), writeZone(zone), storedZone && writeZone(storedZone))!;
    });
  }

  deleteZone({ id }: Zone): Promise<boolean> {
    return this.change('DELETE', '/zones', { zone_ids: [id] });
  }

  /** Orders a report, which the cloud makes in the background. */
  async orderReport({ from, to }: { from: number; to: number }): Promise<boolean> {
    const template = this.loading.value;
    if (!template || !canOrderReport(template) || from >= to) return false;
    const period = { period_raraz: from, period_end: to };
    return this.work.run(() => this.newCabinet.v3Call(`${this.path}/reports`, 'POST', period).catch(rethrowAsDoubt));
  }

  private bind(zone: Zone, objects: readonly TemplateObject[], method: 'POST' | 'DELETE'): Promise<boolean> {
    return this.change(method, '/bindings', {
      bindings: objects.map((object) => ({ zone_id: zone.id, object_id: object.id })),
    });
  }

  private change(method: string, subpath: string, params: JsonMap | (() => Promise<JsonMap>)): Promise<boolean> {
    return this.follow(async () =>
      this.newCabinet.v3Call(this.path + subpath, method, typeof params === 'function' ? await params() : params),
    );
  }

  /** Sends a change, and then loads the template anew. */
  private follow(send: () => Promise<unknown>): Promise<boolean> {
    return this.work.run(async () => {
      await send().catch(reloadAndRethrow(() => this.loading.load()));
      await this.loading.load();
    });
  }
}
