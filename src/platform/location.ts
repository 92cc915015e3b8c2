export interface PhonePosition {
  latitude: number;
  longitude: number;
}

/** The phone's position is unknown: the user has denied access to it, or it couldn't be determined. */
export class PositionFailure extends Error {
  constructor(readonly reason: 'denied' | 'unavailable') {
    super(`Position ${reason}`);
  }
}

/** Error codes of phones and browsers for a missing permission. */
const refusalCodes: readonly unknown[] = ['OS-PLUG-GLOC-0003', 'OS-PLUG-GLOC-0008', 1];

/** The phone's position. The phone itself asks the user for permission, once. */
export async function findPosition(): Promise<PhonePosition> {
  const { Geolocation } = await import('@capacitor/geolocation');
  const options = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 0 };
  const { coords } = await Geolocation.getCurrentPosition(options).catch((error: { code?: unknown }) => {
    throw new PositionFailure(refusalCodes.includes(error.code) ? 'denied' : 'unavailable');
  });
  const { latitude, longitude } = coords;
  // Written this way round so that NaN fails too.
  if (!(Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180)) throw new PositionFailure('unavailable');
  return { latitude, longitude };
}
