import type { CapacitorBarcodeScannerPlugin } from '@capacitor/barcode-scanner';
import { registerPlugin } from '@capacitor/core';
import { CameraRefusal } from './cameraRefusal';
import type { ScannerLabels } from './scanner';

// The package's own entry would bundle its scanner for browsers.
const scanner = registerPlugin<CapacitorBarcodeScannerPlugin>('CapacitorBarcodeScanner');

const anyFormat = 17;
const backCamera = 1;
const anyOrientation = 3;
const cancelledCode = 'OS-PLUG-BARC-0006';
const refusedCode = 'OS-PLUG-BARC-0007';

export async function scanOnPhone({ cancel, flashOn, flashOff }: ScannerLabels): Promise<string> {
  try {
    const { ScanResult } = await scanner.scanBarcode({
      hint: anyFormat,
      scanInstructions: ' ',
      scanButton: false,
      scanText: ' ',
      cameraDirection: backCamera,
      scanOrientation: anyOrientation,
      cancelButtonAccessibilityLabel: cancel,
      torchButtonOnAccessibilityLabel: flashOff,
      torchButtonOffAccessibilityLabel: flashOn,
    });
    return ScanResult;
  } catch (error) {
    const { code } = error as { code?: string };
    if (code === cancelledCode) return '';
    throw code === refusedCode ? new CameraRefusal(String(error)) : error;
  }
}
