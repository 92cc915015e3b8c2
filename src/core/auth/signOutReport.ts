import type { Connection } from '../api/access';
import { readJsonPath } from '../json/read';
import { outliving } from './bearer';
import type { SessionServices } from './session';

type Services = Pick<SessionServices, 'access' | 'settings' | 'newCabinet' | 'oldCabinet'>;

/** Tells the cabinet, with the old token, that the account has signed out on this phone. */
export async function reportSignOut(services: Services, left: Connection, endsSession: boolean): Promise<void> {
  if (left.cabinet === 'old') await endPushes(services, left);
  else if (endsSession) await endSession(services, left);
}

async function endPushes({ settings, oldCabinet }: Services, { address, token }: Connection) {
  const player = settings.current.pushPlayerId;
  if (!player) return;
  const params = { token, player_id: player };
  await oldCabinet.legacyRequest('user/delete_push_settings', {
    params,
    server: address,
    anonymous: true,
    quiet: true,
  });
}

/** Otherwise the session would stay in the account's list. */
async function endSession({ access, newCabinet }: Services, left: Connection) {
  const call = outliving(left);
  const { sessions } = await newCabinet.accountRequest('users/sessions', { ...call, method: 'GET' });
  const own = (Array.isArray(sessions) ? sessions : []).find((one) => readJsonPath(['current'], one, 'boolean'));
  const id = readJsonPath(['id'], own, 'integer');
  // Someone may have signed in again meanwhile, and still use this session.
  if (id === undefined || access.token) return;
  await newCabinet.accountRequest(`users/sessions/${id}`, { ...call, method: 'DELETE' });
}
