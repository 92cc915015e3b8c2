/*
 * Keeps a live list of one controller and the objects in its system. SchemeFeed asks for the rows
 * and sends events to SchemeList, which merges them into its own set and publishes the whole set.
 * If the controller is missing, the feed sends its own event instead, and both the list's failure
 * and the waiting loads get the same kind of 404 error.
 */
import { httpStatusFailure, notFound } from '../../../../core/api/errors';
import type { JsonMap } from '../../../../core/json/json';
import type { ApplyEvent, FeedSource } from '../../../../core/lists/feeds';
import { ListedObjects } from '../../../../core/lists/listedObjects';
import { LiveList } from '../../../../core/lists/liveList';
import { RowFeed } from '../../../../core/lists/rowFeed';
import type { CloudObject } from '../../../../core/objects/cloudObject';
import type { LiveSession } from '../../../../core/realtime/liveSession';

const fields = [
  'name',
  'type',
  'state',
  'connection',
  'settings',
  'dashboard',
  'network',
  'serial_number',
  'versions',
  'links',
  'parent_id',
  'system_id',
  'order',
  'used_in_program',
  'customization',
];

/** Reported once the account has no access to the controller. Its scheme would then say that it has no devices. */
const gone = 'gone';
const noAccess = () => httpStatusFailure(404, { error: notFound });

/** A controller with all its objects, from a v4 server. */
export class SchemeList extends LiveList<CloudObject> {
  private readonly objects = new ListedObjects();

  constructor(session: LiveSession, systemId: number) {
    super({ open: (_, apply) => new SchemeFeed(session, systemId, apply) }, {}, Infinity);
  }

  protected source(): FeedSource {
    return { path: 'connection-scheme' };
  }

  /**
   * Publishes only if the event changed something, as the result of the inner apply tells.
   */
  protected apply(type: string, body: JsonMap): void {
    if (type === gone) this.failure = noAccess();
    else if (this.objects.apply(type, body)) this.publish(this.objects.all, false);
  }
}

class SchemeFeed extends RowFeed {
  constructor(
    session: LiveSession,
    private readonly systemId: number,
    apply: ApplyEvent,
  ) {
    const request = { domain: 'all', filter: { system_ids: [systemId] } };
    super(session, request, apply, fields, `connection-scheme-${systemId}`);
  }

  /**
   * Adds the controller itself and puts it first. The Set drops a second mention: with 412 and
   * rows 412 and 7, the result is 412, 7.
   */
  protected override ids(): readonly number[] {
    return [...new Set([this.systemId, ...super.ids()])];
  }

  /**
   * The check comes before the normal refresh, which is skipped for a missing controller.
   * Reporting sets the list's failure, and settling ends the loads that still wait.
   */
  protected override refresh(): void {
    if (!this.documents.isMissing(this.systemId)) return super.refresh();
    this.report(gone, {});
    this.settleLoads(noAccess());
  }
}
