import type { Connection } from '../api/access';
import { readJsonPath } from '../json/read';
import { outliving } from './bearer';
import type { SessionServices } from './session';

type Services = Pick<SessionServices, 'access' | 'settings' | 'newCabinet' | 'oldCabinet'>;

/** Tells the cabinet that an account has left this phone, with the token that it had. */
export async function sayFarewell(services: Services, left: Connection, endsSession: boolean): Promise<void> {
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

/** Else it lives on in the account's list of sessions. */
async function endSession({ access, newCabinet }: Services, left: Connection) {
  const call = outliving(left);
  const { sessions } = await newCabinet.accountRequest('users/sessions', { ...call, method: 'GET' });
  const own = (Array.isArray(sessions) ? sessions : []).find((one) => readJsonPath(['current'], one, 'boolean'));
  const id = readJsonPath(['id'], own, 'integer');
  // Somebody may have signed in again by then, and go on with it.
  if (id === undefined || access.token) return;
  await newCabinet.accountRequest(`users/sessions/${id}`, { ...call, method: 'DELETE' });
}
