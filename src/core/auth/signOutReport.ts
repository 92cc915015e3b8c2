import type { Connection } from '../api/access';
import { readJsonPath } from '../json/read';
import { retryInForeground } from '../loading';
import { sessionEndOptions } from './bearer';
import type { SessionServices } from './session';

type Services = Pick<SessionServices, 'access' | 'settings' | 'newCabinet' | 'oldCabinet'>;

/**
 * Tells the cabinet that the account has signed out on this phone. If the user has left the app meanwhile, does so once
 * the app is back.
 */
export async function reportSignOut(services: Services, connection: Connection, endsSession: boolean): Promise<void> {
  const report = async () => {
    if (connection.cabinet === 'old') await endPushes(services, connection);
    else if (endsSession) await endSession(services, connection);
  };
  // A late report would end the pushes of a user who has signed in since.
  const turn = {
    get isOver() {
      return services.access.token !== '';
    },
  };
  await retryInForeground(report, turn);
}

async function endPushes({ settings, oldCabinet }: Services, { address }: Connection) {
  const playerId = settings.current.pushPlayerId;
  if (!playerId) return;
  await oldCabinet.legacyRequest('user/delete_push_settings', {
    params: { player_id: playerId },
    server: address,
    anonymous: true,
    quiet: true,
  });
}

/** Otherwise the session would stay in the account's list. */
async function endSession({ access, newCabinet }: Services, connection: Connection) {
  const call = sessionEndOptions(connection);
  const { sessions } = await newCabinet.accountRequest('users/sessions', { ...call, method: 'GET' });
  const currentSession = (Array.isArray(sessions) ? sessions : []).find((one) =>
    readJsonPath(['current'], one, 'boolean'),
  );
  const id = readJsonPath(['id'], currentSession, 'integer');
  // Someone may have signed in again meanwhile, and still use this session.
  if (id === undefined || access.token) return;
  await newCabinet.accountRequest(`users/sessions/${id}`, { ...call, method: 'DELETE' });
}
