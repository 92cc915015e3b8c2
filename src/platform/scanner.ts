/*
 * Shows the camera's picture in a modal dialog and searches it for a code, about one attempt per
 * frame, until one is found or the dialog closes. The detector and the camera are ready before the
 * dialog is built, so if either fails, no dialog appears. From then on the dialog's `open` state
 * is the only signal to stop, and the cancel button works just by closing it.
 */
import type { BarcodeDetector } from 'qr/decode.js';
import { CameraRefusal } from './cameraRefusal';
import styles from './scanner.module.css';

/** The labels of the buttons in the camera's view. */
export interface ScannerLabels {
  cancel: string;
  flashOn: string;
  flashOff: string;
}

/** Shows the camera until it finds a code; '' if the user cancels. */
export async function scanInBrowser(labels: ScannerLabels): Promise<string> {
  const detector = await createDetector();
  const camera = await openCamera();
  const view = document.createElement('dialog');
  view.className = styles.view!;
  const video = Object.assign(document.createElement('video'), { srcObject: camera, muted: true, playsInline: true });
  const buttons = document.createElement('footer');
  buttons.append(
    button(labels.cancel, () => view.close()),
    ...flashButton(camera, labels),
  );
  view.append(video, buttons);
  document.body.append(view);
  view.showModal();
  try {
    // This stands inside the `try` because `play` can fail too, and the camera must be released
    // then as well.
    await video.play();
    // Escape also closes a modal dialog, so it counts as cancelling without a handler of its own.
    while (view.open) {
      const [code] = await detector.detect(video);
      // The user may have closed the dialog while `detect` was running; a code found then is
      // dropped, and the result is ''.
      if (code && view.open) return code.rawValue;
      // Lets the browser paint and handle presses between two attempts.
      await new Promise(requestAnimationFrame);
    }
    return '';
  } finally {
    // Removing the dialog alone would leave the camera running.
    for (const track of camera.getTracks()) track.stop();
    view.remove();
  }
}

function openCamera(): Promise<MediaStream> {
  // Bare values are wishes, not conditions: a device without a rear camera still opens the one it
  // has.
  const constraints = { video: { facingMode: 'environment', height: 720 } };
  return navigator.mediaDevices.getUserMedia(constraints).catch((error: Error) => {
    // Only a refused permission becomes a `CameraRefusal`; other failures, such as a missing
    // camera, pass through unchanged.
    throw error.name === 'NotAllowedError' ? new CameraRefusal(String(error)) : error;
  });
}

/** The browser's own detector, which reads all kinds of codes; without one, ours, which reads QR codes. */
async function createDetector(): Promise<BarcodeDetector> {
  const { BarcodeDetector: BrowserDetector } = globalThis as { BarcodeDetector?: typeof BarcodeDetector };
  if (BrowserDetector) {
    // A browser can have the class and still not support QR codes; the library takes over then.
    const formats = await BrowserDetector.getSupportedFormats();
    if (formats.includes('qr_code')) return new BrowserDetector();
  }
  const decoder = await import('qr/decode.js');
  return new decoder.BarcodeDetector();
}

/** Empty if the camera has no light. */
function flashButton(camera: MediaStream, { flashOn, flashOff }: ScannerLabels): HTMLButtonElement[] {
  const [track] = camera.getVideoTracks();
  // Some browsers lack `getCapabilities`; the result is then undefined, and no button is made.
  const capabilities = track?.getCapabilities?.() as { torch?: boolean } | undefined;
  if (!track || !capabilities?.torch) return [];
  let isOn = false;
  const flash = button(flashOn, () => {
    isOn = !isOn;
    // The label names what the next press does, so it offers `flashOff` while the light is on.
    flash.textContent = isOn ? flashOff : flashOn;
    const light: MediaTrackConstraintSet & { torch: boolean } = { torch: isOn };
    void track.applyConstraints({ advanced: [light] });
  });
  return [flash];
}

function button(label: string, onclick: () => void): HTMLButtonElement {
  return Object.assign(document.createElement('button'), { type: 'button', textContent: label, onclick });
}
