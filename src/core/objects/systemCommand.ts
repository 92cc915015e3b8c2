import type { Access } from '../api/access';
import { StateFailure, TimeoutFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { createProgrammeCommand } from '../model/commandCodes';
import { syncing } from '../model/systemStatus';
import type { LiveSessions, LiveSession } from '../realtime/liveSession';
import type { CloudObject } from './cloudObject';
import { commandBody, resultLimit } from './commandLimits';
import { SystemUnavailableError } from './commandResults';

/** The result code of a controller that has no room for another programme. */
export const noPlace = 0x30004;

export interface SystemCommandServices {
  access: Pick<Access, 'whileInForce'>;
  newCabinet: Pick<NewCabinetClient, 'version' | 'accountRequest' | 'foreground'>;
  live: LiveSessions;
}

/** Sends commands to a whole controller. */
export class SystemCommands {
  constructor(private readonly services: SystemCommandServices) {}

  /**
   * Resolves with the controller's result on a v4 server, but with the cloud's response on a v3 server.
   * @param context sent along to a v3 server
   */
  async sendSystemCommand(systemId: number, code: number, data: JsonMap = {}, context?: JsonMap): Promise<JsonMap> {
    const { newCabinet, live } = this.services;
    const params = commandBody(code, data);
    const send = (extraParams: JsonMap = {}) =>
      newCabinet.accountRequest(`commands/${systemId}/`, { params: { ...params, ...extraParams }, quiet: true });
    if (newCabinet.version !== 'v4') return send(context && { ctx: context });

    const session = live.session();
    if (readJsonPath(['state', 'status'], session.documents.get(systemId), 'integer') === syncing)
      throw new SystemUnavailableError();
    return newCabinet.foreground.markFailure(this.followCommand(session, send, resultLimit(code)));
  }

  private async followCommand(session: LiveSession, send: () => Promise<JsonMap>, limit: number): Promise<JsonMap> {
    const { access, newCabinet } = this.services;
    const { foreground } = newCabinet;
    const { absences: absencesBefore } = foreground;
    // A result can arrive before the response that brings the command id.
    const results = new Map<string, JsonMap>();
    const stops = [
      session.onEvent(({ type, body }) => {
        if (type !== 'delete' || !isJsonMap(body.commands)) return;
        for (const [id, result] of Object.entries(body.commands)) if (isJsonMap(result)) results.set(id, result);
      }),
    ];
    try {
      const id = String((await send()).command_id);
      const result = new Promise<JsonMap>((resolve, reject) => {
        const giveUp = () => reject(new TimeoutFailure(limit));
        const takeResult = () => {
          const ownResult = results.get(id);
          if (ownResult) resolve(ownResult);
        };
        takeResult();
        const stopListening = session.onEvent(({ type, body: { commands } }) => {
          takeResult();
          // The full list of running commands lacks it: it has ended while the app was in the background.
          const wasAway = foreground.absences !== absencesBefore;
          if (type === 'add' && wasAway && isJsonMap(commands) && !Object.hasOwn(commands, id)) giveUp();
        });
        stops.push(stopListening, foreground.limit(limit, giveUp));
      });
      return await access.whileInForce(result);
    } finally {
      for (const stop of stops) stop();
    }
  }

  /** Creates a programme on a controller, or a circuit in a programme. */
  async createProgramme(parent: CloudObject, type: number): Promise<JsonMap> {
    parent.requireSystemAvailable();
    const { isSystem, systemId } = parent;
    if (!isSystem && !hasRoomForCircuits(parent)) return { code: noPlace };
    const id = isSystem ? parent.id : systemId;
    if (id === undefined) throw new StateFailure('The object has no system');
    return this.sendSystemCommand(id, createProgrammeCommand, { type, ...(!isSystem && { parent_id: parent.id }) });
  }
}

/** Whether a programme's controller has room for another circuit. True while that isn't known. */
export function hasRoomForCircuits({ relatedObjects, systemId }: CloudObject): boolean {
  const system = relatedObjects.find(({ id }) => id === systemId);
  return system?.valueAt('dashboard.memory.heating') !== 0;
}
