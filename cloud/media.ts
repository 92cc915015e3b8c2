import evening from './media/gate-evening.jpg?inline';
import morning from './media/gate-morning.jpg?inline';
import night from './media/gate-night.jpg?inline';
import water from './media/water.mp4?inline';

const bytesOf = (address: string) => new Uint8Array(Buffer.from(address.slice(address.indexOf(',') + 1), 'base64'));

/** What a camera at a gate sees in the course of a day. */
export const gatePhotos = [morning, evening, night].map(bytesOf);
/** Three seconds of falling water. */
export const clip = bytesOf(water);
