import evening from './media/gate-evening.jpg?inline';
import morning from './media/gate-morning.jpg?inline';
import night from './media/gate-night.jpg?inline';
import water from './media/water.mp4?inline';

const bytesOf = (address: string) => new Uint8Array(Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'));

/** Photos of a gate in the morning, in the evening and at night. */
export const gatePhotos = [morning, evening, night].map(bytesOf);
/** A video clip: three seconds of falling water. */
export const clip = bytesOf(water);
