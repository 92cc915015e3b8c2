export interface PhonePosition {
  latitude: number;
  longitude: number;
}

/** Why nobody knows where the phone is: the user keeps it private, or nothing could find it. */
export class PositionFailure extends Error {
  constructor(readonly reason: 'denied' | 'unavailable') {
    super(`Position ${reason}`);
  }
}

/** What a phone and a browser say when the app mayn't know. */
const refusals: readonly unknown[] = ['OS-PLUG-GLOC-0003', 'OS-PLUG-GLOC-0008', 1];

/** Where the phone is. The phone itself asks the user for the right, once. */
export async function findPosition(): Promise<PhonePosition> {
  const { Geolocation } = await import('@capacitor/geolocation');
  const wanted = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 0 };
  const { coords } = await Geolocation.getCurrentPosition(wanted).catch((error: { code?: unknown }) => {
    throw new PositionFailure(refusals.includes(error.code) ? 'denied' : 'unavailable');
  });
  const { latitude, longitude } = coords;
  // Neither holds for what isn't a number.
  if (!(Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180)) throw new PositionFailure('unavailable');
  return { latitude, longitude };
}
